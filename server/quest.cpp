#include "server/quest.hpp"

#include "rules/Api.hpp"
#include "rules/Tasks.hpp"
#include "server/Belongings.hpp"
#include "server/Features.hpp"
#include "server/Server.hpp"
#include "server/Time.hpp"

#include <algorithm>
#include <array>
#include <cstdlib>

namespace server {

namespace {

using Type = pb::DefineQuestItem;

const Quest* find(const Player& player, int id)
{
    const auto quest = player.quests().find(id);
    return quest == player.quests().end() ? nullptr : &quest->second;
}

int numberOf(const define::QuestTask& task)
{
    return std::atoi(task.task_id.c_str() + std::string_view("TASK_").size());
}

int doneOf(const Quest* quest, int task)
{
    if (!quest) return 0;
    const auto done = quest->done().find(task);
    return done == quest->done().end() ? 0 : done->second;
}

bool isDone(const define::Quest& row, const Quest* quest)
{
    return quest &&
           (quest->paid() || std::ranges::all_of(row.complete_tasks, [&](const auto& entry) {
                return doneOf(quest, numberOf(entry.second)) >= entry.second.total;
            }));
}

// A quest opens by itself with the player's level; some cost diamonds, too.
bool isUnlocked(const define::Quest& row, const Player& player)
{
    const auto* quest = find(player, row.quest_id);
    return player.info().level() >= row.accept_lv &&
           (row.unlock_cash == 0 || (quest && quest->unlocked()));
}

constexpr int secondsAnHour = 60 * 60;
constexpr int hoursToChina = 8; // whose calendar quests go by

// When an hour has begun, it has on every later day as well.
bool isOpen(const define::Quest& row, std::int64_t now)
{
    const std::time_t there = now + hoursToChina * secondsAnHour;
    std::tm time{};
    const define::Date date = dateOf(*gmtime_r(&there, &time));
    const auto& start = row.start_time;
    const bool begun = !start || (start <= date && std::pair(start->hour, start->minute) <=
                                                       std::pair(date.hour, date.minute));
    return begun && (!row.end_time || date <= row.end_time);
}

bool mayAccept(const define::Quest& row, const Player& player)
{
    const auto* quest = find(player, row.quest_id);
    const auto* before = find(player, row.passed_quest_id.value_or(0));
    return !(quest && quest->accepted()) && isUnlocked(row, player) && isOpen(row, player.seen()) &&
           (row.passed_quest_id.value_or(0) == 0 || (before && before->rewarded()));
}

pb::QuestInfoPB stateOf(const define::Quest& row, const Player& player)
{
    const auto* quest = find(player, row.quest_id);
    const bool accepted = quest && quest->accepted();
    const bool rewarded = quest && quest->rewarded();
    const bool done = isDone(row, quest);
    pb::QuestInfoPB info;
    info.set_isunlocked(isUnlocked(row, player));
    info.set_canaccept(mayAccept(row, player));
    info.set_inprocess(accepted && !done);
    info.set_iscomplete(accepted && done);
    info.set_canrewarded(accepted && done && !rewarded);
    info.set_isrewarded(rewarded);
    for (const auto& [key, task] : row.complete_tasks) {
        auto& progress = *info.add_tasks();
        progress.set_task_id(numberOf(task));
        progress.set_id(task.id);
        progress.set_total(task.total);
        const int num = std::min(task.total, doneOf(quest, numberOf(task)));
        progress.set_num(quest && quest->paid() ? task.total : num);
    }
    return info;
}

// The story goes on with the first quest that is neither rewarded nor waits for another.
const define::Quest* currentStory(const Definitions& rules, const Player& player)
{
    for (const auto& [id, row] : rules.quests) {
        const auto* quest = find(player, row.quest_id);
        const auto* before = find(player, row.passed_quest_id.value_or(0));
        if (row.type == Type::TYPE_THROWAWAY && !(quest && quest->rewarded()) &&
            (row.passed_quest_id.value_or(0) == 0 || (before && before->rewarded())))
            return &row;
    }
    return nullptr;
}

void describe(const Definitions& rules, const Player& player, const define::Quest& row, auto& item)
{
    item.set_quest_id(row.quest_id);
    item.mutable_define()->set_quest_id(row.quest_id);
    *item.mutable_info() = stateOf(row, player);
    item.mutable_info()->set_isshow(&row == currentStory(rules, player));
}

void explain(const define::Quest& row, pb::DefineQuestItem& item)
{
    item.set_type(std::to_string(row.type));
    item.set_name(row.name);
    item.set_remark(row.remark);
    item.set_accept_lv(row.accept_lv);
    item.set_accept_npc(row.accept_npc);
    item.set_accept_dialog(row.accept_dialog);
    item.set_reward_npc(row.reward_npc);
    item.set_reward_dialog(row.reward_dialog);
    if (row.start_time) item.set_start_time(row.start_time->text());
    if (row.end_time) item.set_end_time(row.end_time->text());
    for (const auto& [key, task] : row.complete_tasks) {
        auto& wanted = *item.add_complete_tasks();
        wanted.set_task_id(numberOf(task));
        wanted.set_id(task.id);
        wanted.set_total(task.total);
    }
    for (const auto& reward : row.reward_list) {
        auto& line = *item.add_reward_list();
        line.set_type(static_cast<pb::DefineRewardItem::Type>(reward.type));
        line.set_id(std::to_string(reward.id));
        line.set_num(reward.num);
        line.set_name(reward.name);
    }
}

// In the messages that carry one quest, each type has a field of its own.
void describeInPlace(const Definitions& rules, const Player& player, const define::Quest& row,
                     auto& reply)
{
    reply.set_quest_id(row.quest_id);
    reply.set_type(row.type);
    const auto fill = [&](auto& item) {
        describe(rules, player, row, item);
        explain(row, *item.mutable_define());
    };
    switch (row.type) {
    case Type::TYPE_THROWAWAY: return fill(*reply.mutable_throwawayitem());
    case Type::TYPE_DAILY: return fill(*reply.mutable_dailyitem());
    case Type::TYPE_PERIOD: return fill(*reply.mutable_perioditem());
    default: return fill(*reply.mutable_bountyitem());
    }
}

void reward(const Definitions& rules, Player& player, const define::Quest& row,
            pb::RewardQuestResponse& reply)
{
    const auto state = stateOf(row, player);
    require(!state.isrewarded(), 4111);
    require(state.canrewarded(), 4109);
    (*player.mutable_quests())[row.quest_id].set_rewarded(true);
    Belongings(rules, player).give(row.reward_list, reply.mutable_reward_list());
    describeInPlace(rules, player, row, reply);
    const auto* next = currentStory(rules, player);
    if (row.type == Type::TYPE_THROWAWAY && next)
        describe(rules, player, *next, *reply.add_throwawaylist());
    *reply.mutable_player_info() = player.info();
}

// --- What was done before anybody asked for it

bool hasWonHell(const Definitions& rules, const Player& player)
{
    return std::ranges::any_of(player.sections(), [&](const auto& entry) {
        const auto* const road = rules.sections.find(entry.first);
        return road && road->type == pb::DefineChapterItem::HELL && entry.second.won();
    });
}

// The main hero comes with one star. What a soul makes is as rare as its hero.
int firstStarOf(const Definitions& rules, int card_type)
{
    for (const auto& [id, item] : rules.items) {
        if (item.type != pb::DefineItemPB::TYPE_CARD_FRAG) continue;
        const auto& made = rules.cards.get(item.compose_setting->product_id);
        if (made.card_type == card_type) return made.star;
    }
    return 1;
}

// Whether one of the player's heroes has come that far.
template <class Holds>
bool anyHero(const Player& player, Holds&& holds)
{
    return holds(player.info().maincard().cardinfo()) ||
           std::ranges::any_of(player.info().slavelist(),
                               [&](const auto& hero) { return holds(hero.cardinfo()); });
}

template <class Holds>
bool anySkill(const Player& player, Holds&& holds)
{
    return anyHero(player, [&](const pb::CardPB& hero) {
        return std::ranges::any_of(hero.active_skills(), holds) ||
               std::ranges::any_of(hero.auto_skills(), holds) ||
               std::ranges::any_of(hero.passive_skills(), holds);
    });
}

bool wasDone(const Definitions& rules, const Player& player, const define::QuestTask& task)
{
    switch (numberOf(task)) {
    case task::win: {
        const auto stage = player.sections().find(task.id);
        return stage != player.sections().end() && stage->second.won();
    }
    case task::winHell: return hasWonHell(rules, player);
    case task::learn: // heroes are born with what asks for nothing
        return anySkill(player, [&](const pb::SkillPB& skill) {
            return skill.is_unlocked() &&
                   rules.skills.get(skill.skill_id()).get(1).player_level > 1;
        });
    case task::train:
        return anySkill(player, [](const pb::SkillPB& skill) { return skill.level() > 1; });
    case task::raiseStar:
        return anyHero(player, [&](const pb::CardPB& hero) {
            return hero.star() > firstStarOf(rules, hero.card_type());
        });
    case task::callPet: return player.info().petlist_size() > 0;
    case task::callGoddess:
        return std::ranges::count(player.goddesses(), pb::GoddessInfo::Unlock,
                                  &pb::GoddessInfo::states) > 0;
    default: return false;
    }
}

// Nobody has to do again what the story asks for.
void countPastDeeds(const Definitions& rules, const define::Quest& row, Player& player)
{
    if (row.type != Type::TYPE_THROWAWAY) return;
    for (const auto& [key, task] : row.complete_tasks)
        if (wasDone(rules, player, task))
            (*(*player.mutable_quests())[row.quest_id].mutable_done())[numberOf(task)] = task.total;
}

} // namespace

void listQuests(const Definitions& rules, const Player& player, int type,
                pb::QuestListResponse& reply)
{
    const auto fill = [&](auto* items) {
        for (const auto& [id, row] : rules.quests)
            if (row.type == type) describe(rules, player, row, *items->Add());
    };
    switch (type) {
    case Type::TYPE_THROWAWAY: return fill(reply.mutable_throwawaylist());
    case Type::TYPE_DAILY: return fill(reply.mutable_dailylist());
    case Type::TYPE_PERIOD: return fill(reply.mutable_periodlist());
    default: return fill(reply.mutable_bountylist());
    }
}

void countTask(const Definitions& rules, Player& player, int task, int id, int num)
{
    for (auto& [quest_id, quest] : *player.mutable_quests()) {
        if (!quest.accepted() || quest.rewarded()) continue;
        for (const auto& [key, row] : rules.quests.get(quest_id).complete_tasks)
            if (numberOf(row) == task && (row.id == 0 || row.id == id)) {
                auto& done = (*quest.mutable_done())[task];
                done += std::min(num, row.total - done);
            }
    }
}

void startDayOfQuests(const Definitions& rules, Player& player, std::int64_t before,
                      std::int64_t now)
{
    constexpr int renewal = 2; // o'clock
    const auto day = [](std::int64_t time) {
        return (time + (hoursToChina - renewal) * secondsAnHour) / (24 * secondsAnHour);
    };
    if (day(before) == day(now)) return;
    for (const auto& [id, row] : rules.quests) {
        const auto* const quest = find(player, row.quest_id);
        const bool isPaidFor = quest && quest->paid() && !quest->rewarded();
        if (row.type != Type::TYPE_THROWAWAY && !isPaidFor)
            player.mutable_quests()->erase(row.quest_id);
    }
}

void answerQuests(Server& server)
{
    const auto& rules = server.rules;

    server.on(api::QuestList, [&](Player& player, const pb::QuestListRequest& request,
                                  pb::QuestListResponse& reply) {
        reply.set_type(request.type());
        reply.set_timestamp(static_cast<int>(server.now()));
        reply.set_zone(static_cast<int>(localTime(server.now()).tm_gmtoff));
        listQuests(rules, player, request.type(), reply);
    });

    server.on(api::QuestDetail, [&](Player& player, const pb::QuestDetailRequest& request,
                                    pb::QuestDetailResponse& reply) {
        describeInPlace(rules, player, rules.quests.get(request.quest_id()), reply);
    });

    server.on(api::AcceptQuest, [&](Player& player, const pb::AcceptQuestRequest& request,
                                    pb::AcceptQuestResponse& reply) {
        const auto& row = rules.quests.get(request.quest_id());
        require(mayAccept(row, player), 4105);
        (*player.mutable_quests())[row.quest_id].set_accepted(true);
        countPastDeeds(rules, row, player);
        reply.set_quest_id(row.quest_id);
    });

    server.on(api::QuitQuest, [&](Player& player, const pb::QuitQuestRequest& request,
                                  pb::QuitQuestResponse& reply) {
        const auto& row = rules.quests.get(request.quest_id());
        require(stateOf(row, player).inprocess(), 4110);
        auto& quest = (*player.mutable_quests())[row.quest_id];
        quest.set_accepted(false);
        quest.clear_done();
        reply.set_quest_id(row.quest_id);
    });

    server.on(api::RewardQuset, [&](Player& player, const pb::RewardQuestRequest& request,
                                    pb::RewardQuestResponse& reply) {
        reward(rules, player, rules.quests.get(request.quest_id()), reply);
    });

    server.on(api::DoQuest,
              [&](Player& player, const pb::DoQuestRequest& request, pb::DoQuestResponse& reply) {
                  const auto& row = rules.quests.get(request.quest_id());
                  require(stateOf(row, player).inprocess(), 4111);
                  require(row.cash > 0 && request.cash() == row.cash, 4201);
                  Belongings(rules, player).payCash(row.cash);
                  (*player.mutable_quests())[row.quest_id].set_paid(true);
                  reply.set_quest_id(row.quest_id);
                  reply.set_delta_cash(-row.cash);
              });

    server.on(api::QuestUnlock, [&](Player& player, const pb::QuestUnlockRequest& request,
                                    pb::QuestUnlockResponse& reply) {
        const auto& row = rules.quests.get(request.quest_id());
        require(!isUnlocked(row, player), 4106);
        require(row.unlock_cash > 0 && player.info().level() >= row.accept_lv, 4104);
        require(request.unlock_cash() == row.unlock_cash, 4201);
        Belongings(rules, player).payCash(row.unlock_cash);
        auto& quest = (*player.mutable_quests())[row.quest_id];
        quest.set_unlocked(true);
        quest.set_accepted(true);
        reply.set_quest_id(row.quest_id);
        reply.set_delta_cash(-row.unlock_cash);
    });

    // Of what happens on the device alone the server only hears. The rest it sees for itself, also
    // what was bought: that has been counted by now.
    server.on(api::DoTask,
              [&](Player& player, const pb::DoTaskRequest& request, pb::DoTaskResponse& reply) {
                  const std::array told{task::talk, task::visit, task::buy};
                  require(std::ranges::count(told, request.task_id()) && request.num() > 0, 1001);
                  if (request.task_id() != task::buy)
                      countTask(rules, player, request.task_id(), request.id(), request.num());
                  reply.set_task_id(request.task_id());
              });
}

} // namespace server
