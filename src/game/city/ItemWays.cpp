/*
 * Works out where an item or experience can be had and turns each place into a line for the
 * navigator. For an item, getWays() lets one helper after another search its own table of GameData
 * and append what it finds; for experience the four lines are fixed. A line is added whether or
 * not the player can use it: onlyIf() leaves its function empty when he can't. That is judged when
 * the list is built, so a list kept for long doesn't notice a gate that opens later.
 */
#include "game/city/ItemWays.hpp"

#include "game/App.hpp"
#include "game/Ways.hpp"
#include "game/campaign/Places.hpp"
#include "game/city/CityDoors.hpp"
#include "game/city/CityQuests.hpp"
#include "game/city/MainScene.hpp"
#include "game/common/Find.hpp"
#include "game/pieces/Gates.hpp"
#include "game/player/GameData.hpp"
#include "game/player/PlayerInfo.hpp"
#include "game/quest/QuestManager.hpp"
#include "rules/Activities.hpp"

#include <fmt/format.h>

#include <algorithm>
#include <iterator>
#include <span>

using engine::Color;
using Go = std::function<void(MainScene&)>;
namespace ChapterType = Consts::ChapterType;
namespace Active = Consts::ActiveDefineType;

static constexpr Color green{172, 255, 41};
static constexpr Color yellow{255, 244, 67};
static constexpr Color red{254, 45, 45};

static Go opens(Door screen, const Errand& errand = {})
{
    // Door and errand are captured by value, since the function is called long after a temporary
    // errand has gone.
    return [=](MainScene& city) { city.enter(screen, errand); };
}

static Go onlyIf(bool usable, Go go)
{
    // An empty function is the sign for "not yet", by which the navigator turns the button off.
    return usable ? std::move(go) : Go{};
}

// Tables of rewards hold what is looked for on one of their lines.
static bool gives(const auto& rewards, int item)
{
    return std::ranges::any_of(rewards, [item](const auto& line) { return line.id == item; });
}

// --- Activities

static const ActivityProgress* progressOf(int activity)
{
    return findIn(app.GameSession->getPlayerInfo().getActivityData(), activity);
}

// Steps are counted from 1.
static bool waits(int activity, int step)
{
    // False without a record and for a step outside the list. With complete at {2, 1}, step 2
    // waits, step 1 doesn't, and steps 0 and 3 are turned down before the list is read.
    const ActivityProgress* const one = progressOf(activity);
    return one && step >= 1 && step <= std::ssize(one->complete) &&
           one->complete[static_cast<std::size_t>(step - 1)] == 1;
}

static int stepsReached(std::span<const int> steps, int value)
{
    // The count serves as the number of the last step reached, which needs the steps to rise. With
    // steps 1, 3 and 7, a value of 5 gives 2; a value below the first gives 0, for which waits()
    // says no.
    return static_cast<int>(std::ranges::count_if(steps, [=](int step) { return step <= value; }));
}

// Whether the player could take that reward right now.
static bool canBeTaken(const define::Activity& reward)
{
    // No record counts as a value of 0.
    const auto valueOf = [](int activity) {
        const ActivityProgress* const one = progressOf(activity);
        return one ? one->value : 0;
    };
    const int value = valueOf(reward.type);
    switch (reward.type) {
    case Active::ContinuousLanding: {
        constexpr int week = 7; // after which it begins again
        // Folds the running count of days into 1 to 7: day 7 gives (7 + 6) % 7 + 1 = 7, day 9
        // gives 15 % 7 + 1 = 2. A value of 0 gives 7 as well, but without a record waits() then
        // says no.
        return reward.value == (value + week - 1) % week + 1 && waits(reward.type, 1);
    }
    case Active::MoonLanding:
        return reward.value <= value &&
               waits(reward.type, stepsReached(activity::loginBoxes, value));
    case Active::VipLanding:
    case Active::SvipLanding:
        // Both kinds are matched against the value of the VIP activity, while the reward that
        // waits is looked up under the kind's own record.
        return reward.value == valueOf(Active::VipLanding) && waits(reward.type, 1);
    case Active::Online:
        return reward.value <= value &&
               waits(reward.type, stepsReached(activity::onlineGifts, value));
    case Active::LevelUp: {
        if (!progressOf(reward.type)) return true; // the server will tell
        // Here the reward's value is the number of a gift and not a level: gift 3 needs three
        // times levelsPerGift and is step 3 in the record.
        return value >= reward.value * activity::levelsPerGift && waits(reward.type, reward.value);
    }
    // Without a record the gift counts as one that can be taken; with one, its first step has to
    // be waiting.
    case activity::firstRecharge: return !progressOf(reward.type) || waits(reward.type, 1);
    default: return true;
    }
}

static void addActivities(std::vector<ItemWay>& found, int item)
{
    struct Group
    {
        int activity;
        const char* icon;
        const char* name;
        const char* page;
    };
    static constexpr Group groups[]{
        {Active::ContinuousLanding, "ui_ftue_icon_dla.png", "连续登录", ""},
        {Active::MoonLanding, "ui_ftue_icon_dlm.png", "本月登录", ""},
        {Active::VipLanding, "ui_ftue_icon_dlv.png", "VIP登录", ""},
        {Active::SvipLanding, "ui_ftue_icon_dls.png", "SVIP登录", ""},
        {activity::firstRecharge, "ui_ftue_icon_sca.png", "首充礼包", "sc"},
        {Active::LevelUp, "ui_ftue_icon_tja.png", "升级礼包", "tj"},
        {Active::Online, "ui_ftue_icon_tja.png", "在线礼包", "tj"}};
    for (const Group& group : groups) {
        // An activity gets one line however many of its rewards hold the item, and the line can be
        // used as soon as one of those can be taken.
        bool there = false, usable = false;
        for (const auto& [value, reward] : app.GameData->getDLRewardDefine(group.activity)) {
            if (!gives(reward->reward_list, item)) continue;
            there = true;
            usable = usable || canBeTaken(*reward);
        }
        if (there)
            found.push_back({.icon = group.icon,
                             .text = "活动获取",
                             .color = yellow,
                             .name = group.name,
                             .go = onlyIf(usable, opens(doors::activities, {.page = group.page}))});
    }
}

// --- Stages

static std::string hellNumber(int section)
{
    // Takes the three parts out of the decimal digits: 2001503 becomes 2, then 20015 % 10000 = 15,
    // then 3, which reads "2-15-3".
    return fmt::format("{}-{}-{}", section / 1000000, section / 100 % 10000, section % 100);
}

static void addStages(std::vector<ItemWay>& found, int item, int type, const char* icon,
                      const char* text)
{
    for (const auto& [id, stage] : app.GameData->sections) {
        // Stages aren't gathered as activities are: each one of this type that gives the item
        // becomes a line of its own.
        if (stage.type != type || !gives(stage.sweepReward(), item)) continue;
        const bool hell = type == ChapterType::HELL;
        // Hell has a second condition: a stage there with is_play set is listed but can't be
        // entered, while in the other types is_play doesn't matter.
        const bool usable = stage.can_play == 1 && !(hell && stage.is_play);
        found.push_back({.icon = icon,
                         .text = text,
                         .color = green,
                         .number = hell ? hellNumber(stage.section_id) : stageNumber(stage),
                         .name = stage.section_name,
                         .go = onlyIf(usable, opens(doors::map, {.target = stage.section_id}))});
    }
}

// --- Everything else that gives items

static void addArena(std::vector<ItemWay>& found, int item)
{
    const auto& rewards = app.GameData->getScoreRewardDefine();
    // One line is enough for the arena, so the search ends at the first row that holds the item.
    if (std::ranges::any_of(
            rewards, [item](const auto& row) { return gives(row.second.reward_list, item); }))
        found.push_back(
            {.icon = "fg_arena.png",
             .text = "竞技场换取",
             .color = red,
             .go = onlyIf(gates::arena.isOpen(), opens(doors::arena, {.page = "store"}))});
}

static void addWorldBoss(std::vector<ItemWay>& found, int item)
{
    const auto& bosses = app.GameData->getWorldBossDefine();
    if (std::ranges::any_of(
            bosses, [item](const auto& row) { return gives(row.second.displayReward, item); }))
        found.push_back({.icon = "fg_world_boss.png",
                         .text = "世界BOSS",
                         .color = yellow,
                         .go = onlyIf(gates::worldBoss.isOpen(), opens(doors::worldBoss))});
}

static void addLottery(std::vector<ItemWay>& found, int item)
{
    const auto& prizes = app.GameData->getDefineLottery();
    if (std::ranges::any_of(prizes,
                            [item](const auto& row) { return row.second.reward_id == item; }))
        found.push_back({.icon = "fg_lottery.png",
                         .text = "奖券抽奖",
                         .color = red,
                         .go = onlyIf(gates::lottery.isOpen(), opens(doors::lottery))});
}

static Go toShelf(int shelf)
{
    // The shelf travels as the errand's target. With the shop's gate closed the function is empty,
    // as for every other way.
    return onlyIf(gates::shop.isOpen(), opens(doors::shop, {.target = shelf}));
}

static void addStore(std::vector<ItemWay>& found, int item)
{
    if (const define::Store* const goods = app.GameData->store.find(item))
        found.push_back({.icon = "fg_store.png",
                         .text = "商城购买",
                         .color = red,
                         .go = toShelf(goods->big_type)});
}

// The order of these calls is the order on the screen, since each helper appends at the end. That
// is why the stages are searched four times, once for each type, with the arena between elite and
// hell.
std::vector<ItemWay> getWays(int item)
{
    std::vector<ItemWay> found;
    addActivities(found, item);
    addStages(found, item, ChapterType::NORMAL, "fg_normal_dungeon.png", "普通关卡");
    addStages(found, item, ChapterType::ELITE, "fg_elite_dungeon.png", "精英关卡");
    addArena(found, item);
    addStages(found, item, ChapterType::HELL, "fg_hell_dungeon.png", "地狱关卡");
    addStages(found, item, ChapterType::HEAVEN, "fg_heaven_dungeon.png", "天堂关卡");
    addWorldBoss(found, item);
    addLottery(found, item);
    addStore(found, item);
    return found;
}

// --- Experience

static Go toStory()
{
    const QuestManager& quests = app.GameSession->getQuest();
    const auto id = quests.getCurrentMainQuestID();
    const QuestInfo* const quest = id ? quests.getQuestDataByID(*id) : nullptr;
    // Without a current story quest, without its record, or below the level at which it is
    // accepted, there is nowhere to go.
    if (!quest || app.player().level < quest->define.accept_lv) return {};
    // Keeps the quest's id and not the pointer to its record, which might not outlive the wait for
    // a tap. The id is surely set here, because without one there would have been no record above.
    return [id](MainScene& city) { city.quests().progressQuest(*id); };
}

static void toBounties(MainScene& city)
{
    // Goes by way of the sign in the city, as if the player had pressed it, instead of opening the
    // screen directly.
    city.doors().press("main_task_icon");
}

// The list always has these four lines; the gates and the story quest only decide which of them
// lead somewhere.
std::vector<ItemWay> getExperienceWays()
{
    return {{.icon = "fg_battle.png",
             .text = "挑战副本",
             .color = green,
             .go = onlyIf(gates::stages.isOpen(), opens(doors::map))},
            {.icon = "fg_main_task.png", .text = "完成任务", .color = green, .go = toStory()},
            {.icon = "fg_side_task.png",
             .text = "接悬赏令",
             .color = green,
             .go = onlyIf(gates::bounties.isOpen(), toBounties)},
            {.icon = "fg_experience_bottle.png",
             .text = "购买经验瓶",
             .color = green,
             .go = toShelf(Consts::ShopGoodsType::Item)}};
}
