/*
 * Plays the main quests one after another as a player would, through the game's own requests and
 * buttons. playQuest() grows to the level that a quest asks for, accepts it, does its tasks and
 * takes the reward, while step_ counts the fights. What a task lacks in levels, coins or goods
 * comes from fighting stages again, by way of grow(), earn() and gather(), which all end in
 * fight(). fight() rests for energy, and resting moves the clock. Requests wait for their answer,
 * and a refusal throws, so a quest that can't go on ends with an error.
 */
#include "rehearsal/Storyline.hpp"

#include "Bag.pb.h"
#include "Equip.pb.h"
#include "Fight.pb.h"
#include "Lottery.pb.h"
#include "Pet.pb.h"
#include "engine/Guard.hpp"
#include "game/App.hpp"
#include "game/IdleWatch.hpp"
#include "game/bag/BagRequests.hpp"
#include "game/battle/Party.hpp"
#include "game/battle/Report.hpp"
#include "game/campaign/CampaignRequests.hpp"
#include "game/campaign/FightRequests.hpp"
#include "game/city/CityQuests.hpp"
#include "game/city/MainScene.hpp"
#include "game/goddess/GoddessRequests.hpp"
#include "game/guide/Guides.hpp"
#include "game/guide/UIGuide.hpp"
#include "game/heroes/HeroRequests.hpp"
#include "game/lottery/LotteryRequests.hpp"
#include "game/pet/PetRequests.hpp"
#include "game/player/FormationData.hpp"
#include "game/player/GameData.hpp"
#include "game/player/PlayerInfo.hpp"
#include "game/player/SkillManager.hpp"
#include "game/player/StarManager.hpp"
#include "game/quest/QuestManager.hpp"
#include "game/quest/QuestReports.hpp"
#include "game/quest/UIQuest.hpp"
#include "game/scenes/SceneManager.hpp"
#include "game/shop/UIShopFastBuy.hpp"
#include "rehearsal/Fight.hpp"
#include "rules/Api.hpp"
#include "rules/Goods.hpp"
#include "rules/Limits.hpp"
#include "rules/Tasks.hpp"

#include <fmt/format.h>

#include <algorithm>
#include <optional>

using namespace engine;
namespace Kind = Consts::ChapterType;

static constexpr int daySeconds = 24 * 60 * 60;

static QuestManager& quests()
{
    return app.GameSession->getQuest();
}
static PlayerInfo& me()
{
    return app.GameSession->getPlayerInfo();
}

template <class Send>
void Storyline::ask(const std::string& what, Send send)
{
    std::optional<bool> answer;
    // The answer is written into a local variable of this call, so the wait below has to last
    // until it has come. Game time passes meanwhile, as passUntil() drives the client.
    send(Then<bool>{forever, [&answer](bool yes) { answer = yes; }});
    client_.passUntil([&answer] { return answer.has_value(); });
    if (!*answer) throw Error(fmt::format("{}: the server refuses, {}", what, client_.toast()));
}

// --- A quest

bool Storyline::isOver() const
{
    return !quests().getCurrentMainQuestID();
}

Storyline::Step Storyline::playQuest()
{
    // There has to be a current quest, as the value is taken without a look: ask isOver() first.
    const int quest = *quests().getCurrentMainQuestID();
    // Taken before any growing, so the days of this step include the practice that the quest's
    // level asked for.
    const std::int64_t begun = client_.server().now();
    step_ = {.quest = quest};
    grow(quests().getQuestDataByID(quest)->define.accept_lv);
    press("c_btn_quest", QuestState::INPROCESS);
    const auto tasks =
        quests().getQuestDataByID(quest)->tasks; // every visit home fetches them anew
    // A quest that asks for a victory isn't led by the guide, as win() finds its stages by itself.
    if (!tasks.contains(task::win)) followGuide();
    // One round may not be enough, as when several draws are wanted. So the task is done again
    // while the quest is in process, and its progress is fetched after each round, before the
    // state is looked at again.
    for (const auto& [number, task] : tasks)
        while (quests().getQuestState(quest) == QuestState::INPROCESS) {
            doTask(number, task.id());
            ask("how far it is", [&](auto then) { sendQuestDetail(quest, then); });
        }
    makeRoom();
    returnHome();
    press("reward_btn_quest", QuestState::NOTEXECUT);
    returnHome();
    step_.level = me().level;
    // Divided as a double, so parts of a day count: 129600 seconds are 1.5 days.
    step_.days = static_cast<double>(client_.server().now() - begun) / daySeconds;
    return step_;
}

// The way that a tap on the quest leads: it ends at an open door, or at a hand that points on.
void Storyline::followGuide()
{
    updateTAsk(step_.quest, QuestStep::inProgress);
    // The way has led somewhere when the city is gone, a guiding hand is on the city or the scene,
    // the quest has moved on, or the quick shop is open. A message is looked at first and throws,
    // since it tells why the way goes no further.
    const auto hasLed = [this] {
        if (const std::string why = client_.toast(); !why.empty())
            throw Error(fmt::format("the way of {} ends: {}", step_.quest, why));
        const MainScene* const city = client_.shown<MainScene>();
        return !city || UIGuide::on(*city) || UIGuide::on(client_.scene()) ||
               quests().getQuestState(step_.quest) != QuestState::INPROCESS ||
               client_.shown<UIShopFastBuy>();
    };
    client_.passUntil(hasLed);
    // Wherever the way has ended, the tasks begin from the city again.
    returnHome();
}

// On the panel, which the city may open and close by itself meanwhile.
void Storyline::press(const char* button, QuestState wanted)
{
    // Looks, acts and looks again every tenth of a second instead of tapping once, so it doesn't
    // matter if the panel closes between two looks. The city has to be on screen, as it is used
    // without a check.
    client_.passUntil([&] {
        const QuestState state = quests().getQuestState(step_.quest);
        // A quest whose tasks were fulfilled beforehand can go straight to CANREWARD when it is
        // accepted. Waiting for INPROCESS alone would then not end.
        const bool wasDone = wanted == QuestState::INPROCESS && state == QuestState::CANREWARD;
        if (state == wanted || wasDone) return true;
        CityQuests& city = client_.shown<MainScene>()->quests();
        // Three cases: a button that is shown is tapped, a closed panel makes the city tell of the
        // quest again, and an open panel without the button is given time.
        if (client_.get(button).shown())
            client_.tap(button);
        else if (!city.panel().visible())
            city.tell(step_.quest);
        client_.pass(0.1);
        return false;
    });
}

void Storyline::doTask(int task, int target)
{
    const int quest = step_.quest;
    switch (task) {
    case task::talk: return sendTaskDo(quest, task, 1);
    case task::visit: return sendTaskDo(quest, task, 1);
    case task::win: return win(target);
    case task::winHell: return winHell();
    case task::wear: return wear();
    case task::forge: return forge();
    case task::draw: return draw();
    case task::lineUp: return lineUp();
    // Both go the same way. learn() finds out from the quest's tasks whether a new skill or a
    // further step is wanted.
    case task::learn:
    case task::train: return learn();
    case task::raiseStar: return raiseStar();
    case task::sweep: return sweep(target);
    case task::callPet: return callPet();
    case task::callGoddess: return callGoddess();
    case task::duel: return duel();
    case task::faceWorldBoss: return faceWorldBoss();
    // Throws at once, for a task that did nothing would be repeated by playQuest() without end.
    default: throw Error(fmt::format("nobody has taught him task {}", task));
    }
}

// --- Heroes and what they wear

void Storyline::wear()
{
    const auto& bag = me().getEquipList();
    // A role_type of 0 fits any hero, another has to be the main hero's own. The first piece that
    // fits is taken, not the best.
    const auto fits = [](const auto& entry) {
        const define::Equip& row = app.GameData->equips.get(entry.second.equip_id);
        const CardInfo& hero = me().getMainCard();
        return row.card_level <= hero.level &&
               (row.role_type == 0 || row.role_type == hero.define.role_type);
    };
    const auto piece = std::ranges::find_if(bag, fits);
    if (piece == bag.end()) throw Error("there is nothing to wear");
    ask("wearing",
        [&](auto then) { PublicApi::wearEquip(me().getMainCard().card_type, piece->first, then); });
}

void Storyline::forge()
{
    // Only a worn piece can be strengthened here, so a hero without any puts one on first. Of
    // several, the first in the map is taken.
    if (me().getMainCard().card_equip.empty()) wear();
    const std::string sid = me().getMainCard().card_equip.begin()->first;
    ask("strengthening", [&](auto then) {
        PublicApi::strengthenEquip(me().getMainCard().card_type, sid, false,
                                   {forever, [then](const auto& reply) { then(agreed(reply)); }});
    });
}

void Storyline::draw()
{
    const auto& next = client_.player().free_draws();
    // The draw is free if no time is noted for it or the noted time has come. Otherwise the price
    // is earned before asking, and the request says 1 instead of 0.
    const bool free = !next.contains("coin") || next.at("coin") <= client_.server().now();
    if (!free) earn(client_.server().rules.lotteryPools.get("coin").price);
    ask("a draw", [free](auto then) {
        PublicApi::drawLottery(true, free ? 0 : 1,
                               {forever, [then](const auto& reply) { then(agreed(reply)); }});
    });
}

void Storyline::lineUp()
{
    ask("a line-up", [](auto then) {
        // Nothing changes in the line-up: the present one is saved again.
        const LineUp same = app.GameSession->getFormationData().getNormalFormation();
        PublicApi::sendTroupList(Consts::GETORSAVETRP::SAVE, Consts::TROPTYPE::PVENormal, same,
                                 then);
    });
}

// The first step of the main hero's skills that he can take, with the books that it needs.
void Storyline::learn()
{
    const bool isNew = quests().getQuestDataByID(step_.quest)->tasks.contains(task::learn);
    // A copy, since the fights for level, books and coins further down may change the card while
    // its old values are still needed.
    const CardInfo hero = me().getMainCard();
    std::optional<SkillData> chosen;
    int needed = 0;
    for (const auto* const skills : {&hero.active_skills, &hero.auto_skills})
        for (const auto& skill : *skills) {
            // Empty slots are passed over, and so are skills of the wrong sort: those already
            // unlocked when one is to be learnt, those still locked when one is to be trained.
            if (!skill || (skill->is_unlocked != 0) == isNew) continue;
            // The row of the next step tells the level it needs: a skill at 3 is looked up at 4.
            // The lowest need wins, and among equals the first one found, so active skills come
            // before automatic ones.
            const int level =
                app.GameData->skills.get(skill->skill_id).get(skill->level + 1).player_level;
            if (chosen && level >= needed) continue;
            chosen = *skill;
            needed = level;
        }
    if (!chosen) throw Error("there is no skill to learn");
    grow(needed);
    const define::SkillUpgrade& price = app.GameData->skillUpgrades.get(
        define::SkillUpgrade::key(hero.define.role_type, chosen->level + 1));
    for (const auto& book : price.books) gather(book.id, book.num);
    // Coins come last, because the fights for the level and the books may have brought enough of
    // them already.
    earn(price.coin);
    const PublicApi::SkillStep step{"coin",           hero.id,       hero.card_type,
                                    chosen->skill_id, chosen->index, price.coin};
    ask("a skill", [&](auto then) {
        isNew ? PublicApi::Send_Skill_Unlock(step, then)
              : PublicApi::Send_Skill_Upgrade(step, chosen->level, then);
    });
}

// Any souls will do.
void Storyline::raiseStar()
{
    const CardInfo& hero = me().getMainCard();
    const define::StarUpgrade& price = app.GameData->starUpgrades.get(hero.star);
    earn(price.coin_cost);
    PublicApi::StarStep step{.pay = StarManager::Coin,
                             .card_type = hero.card_type,
                             .star = hero.star,
                             .cost = price.coin_cost,
                             .items = {}};
    // Fills soul_slot places with different kinds of souls, soul_capcity of each. With 3 places of
    // 10, holdings of 12, 9, 10 and 30 give the first, third and fourth kind. Kinds that fall
    // short aren't added together.
    for (const auto& [id, item] : app.GameData->items) {
        const int slots = static_cast<int>(step.items.size());
        if (item.type != pb::DefineItemPB::TYPE_CARD_FRAG || slots == price.soul_slot) continue;
        if (client_.player().items().count(item.item_id) &&
            client_.player().items().at(item.item_id) >= price.soul_capcity)
            step.items.push_back({.item_id = item.item_id, .num = price.soul_capcity});
    }
    // Souls aren't fought for here: too few kinds end the quest with an error.
    if (static_cast<int>(step.items.size()) < price.soul_slot) throw Error("too few souls");
    ask("a star", [&](auto then) { PublicApi::Send_CardStar_Upgrade(step, then); });
}

// --- Pets and goddesses

void Storyline::callPet()
{
    constexpr int needed = 88;
    const auto wanted = [](int id) { return id >= 130001 && id <= 130005; };
    // Counts the five kinds together and takes no more than needed: 50 of the first and 60 of the
    // second give 50 and 38. The map is what the summons pays with, the sum tells whether it is
    // enough.
    const auto held = [&] {
        std::map<int, int> mine;
        int sum = 0;
        for (const auto& [id, num] : client_.player().items())
            if (wanted(id) && sum < needed) {
                mine[id] = std::min(num, needed - sum);
                sum += mine[id];
            }
        return std::pair(mine, sum);
    };
    for (int sum = held().second; sum < needed; sum = held().second) gather(130001, 1);
    ask("a pet", [&](auto then) {
        PublicApi::summonPet(held().first,
                             {forever, [then](const auto& reply) { then(agreed(reply)); }});
    });
}

void Storyline::callGoddess()
{
    constexpr int first = 1;
    // Her materials stand under "11", the same number that the summons sends below.
    for (const auto& toy : app.GameData->goddesses.get(std::to_string(10 + first)).material)
        gather(toy.id, toy.num);
    ask("a goddess", [](auto then) { PublicApi::summonGoddess(10 + first, then); });
}

// --- Other players

void Storyline::duel()
{
    meetOpponent(client_);
    Fight(client_).play();
    returnHome();
}

void Storyline::faceWorldBoss()
{
    meetWorldBoss(client_);
    // Reaching the battle is enough here. He goes home without playing it to its end.
    client_.passUntilScene("BattleScene");
    returnHome();
}

// --- The campaign

void Storyline::sweep(int stage)
{
    // The ticket comes before the rest, since the fights that gather() may need use the energy
    // themselves.
    gather(item::sweepTicket, 1);
    rest(app.GameData->sections.get(stage).energyRequire);
    ask("a sweep", [&](auto then) {
        PublicApi::SendSweepRequest(stage, 1,
                                    {forever, [then](const auto& reply) { then(agreed(reply)); }});
    });
}

void Storyline::winHell()
{
    // Takes the first stage of hell in the table and fights it until it is won, taking heart after
    // each defeat. Later stages of hell aren't tried.
    for (const auto& [id, section] : app.GameData->sections)
        if (section.type == Kind::HELL) {
            while (!fight(section.section_id, false)) takeHeart();
            return;
        }
}

// With all that come before it.
void Storyline::win(int stage)
{
    const PlayerSectionInfo& goal = app.GameData->sections.get(stage);
    for (const auto& [id, section] : app.GameData->sections) {
        // Works through the table up to the goal, leaving out other types and what is won. If
        // 10101 is won and 10103 is the goal, 10102 and then 10103 are fought.
        if (section.type != goal.type || section.section_id > stage) continue;
        const auto known = client_.player().sections().find(section.section_id);
        if (known != client_.player().sections().end() && known->second.won()) continue;
        // Of the elite stages the goal alone is fought, without those before it.
        if (section.type == Kind::ELITE && section.section_id != stage) continue;
        grow(section.lvRequire);
        while (!fight(section.section_id, false)) takeHeart();
    }
}

int Storyline::practiceStage() const
{
    // The stage to practise on while no normal one is won. After that it is the won one with the
    // highest number.
    int newest = 10101;
    for (const auto& [id, progress] : client_.player().sections())
        if (progress.won() && app.GameData->sections.get(id).type == Kind::NORMAL)
            newest = std::max(newest, id);
    return newest;
}

// The stage is chosen anew for each fight, and a lost one is simply followed by another, as the
// result isn't looked at.
void Storyline::grow(int level)
{
    while (me().level < level) fight(practiceStage(), true);
}

// Coins are earned by growing a level at a time, so a high price can leave him well above the
// level that the quest needs.
void Storyline::earn(int coins)
{
    while (me().coin < coins) grow(me().level + 1);
}

// People thank nobody whose bag is full, and he uses few of the stones that he finds.
void Storyline::makeRoom()
{
    constexpr int stones = item::strengtheningStone;
    // Three quarters of a full stack. Were a stack 1000, he would keep 750 as they are, and at 751
    // sell half, rounded down: 375.
    constexpr int plenty = limit::stack * 3 / 4;
    const auto& items = client_.player().items();
    const auto held = items.find(stones);
    if (held == items.end() || held->second <= plenty) return;
    ask("selling", [num = held->second / 2](auto then) {
        PublicApi::sellItem(stones, num,
                            {forever, [then](const auto& reply) { then(agreed(reply)); }});
    });
}

// Where it falls, by what is shown before the fight.
void Storyline::gather(int item, int num)
{
    const auto held = [&] {
        const auto& items = client_.player().items();
        const auto found = items.find(item);
        return found == items.end() ? 0 : found->second;
    };
    // The best stage is looked for again before each fight, since the last one may have used up
    // its visits for the day.
    while (held() < num) {
        int best = 0;
        double most = 0;
        for (const auto& [id, progress] : client_.player().sections()) {
            const PlayerSectionInfo& section = app.GameData->sections.get(id);
            // Stages have to be won already, and hell is left out. On the next line a timesPerDay
            // of 0 stands for no limit.
            if (!progress.won() || section.type == Kind::HELL) continue;
            if (section.timesPerDay && progress.times() >= section.timesPerDay) continue;
            for (const define::Reward& reward : section.getDisplayRewards())
                if (reward.id == item && reward.chance * reward.num > most) {
                    // Chance times number is what a fight brings on average: 4 pieces at 0.5 make
                    // 2 and beat a sure single one. Of equal stages the first stays.
                    most = reward.chance * reward.num;
                    best = id;
                }
        }
        // Ends with an error if no won stage shows the item, and also if those that do are used up
        // for today. He doesn't wait for the next day.
        if (!best)
            throw Error(fmt::format("{} of {} {}, and no stage has more", held(), num,
                                    app.GameData->items.get(item).name));
        fight(best, true);
    }
}

bool Storyline::fight(int stage, bool again)
{
    // Energy comes first, for the start of the fight is asked for below and a refusal throws.
    rest(app.GameData->sections.get(stage).energyRequire);
    const LineUp lineUp = app.GameSession->getFormationData().getNormalFormation();
    app.GameSession->setPVEFightCards(lineUp);
    const bool inHell = app.GameData->sections.get(stage).type == Kind::HELL;
    const Party party = inHell ? Party::ofHell(lineUp) : Party::ofCampaign();
    // Filled by the reply while passUntil() runs. It is needed again after the battle, because the
    // report hands back what the server gave at the start.
    std::optional<pb::StartFightResponse> start;
    PublicApi::sendStartFight(stage, party, {forever, [&](const auto& reply) { start = reply; }});
    client_.passUntil([&] { return start.has_value(); });
    if (!agreed(*start)) throw Error(fmt::format("{} doesn't open: {}", stage, client_.toast()));
    const Battle result = battle(stage, again);
    report(*start, result);
    // Counted after the report, so a fight whose end is refused doesn't count. A lost one is
    // counted in neither sum.
    if (result.won) ++(again ? step_.repetitions : step_.wins);
    return result.won;
}

Storyline::Battle Storyline::battle(int /*stage*/, bool /*again*/)
{
    // No fight is played: the result is a Battle with its default values, whatever the stage, and
    // the time it names passes on the clock.
    const Battle easy;
    spend(easy.seconds);
    return easy;
}

void Storyline::report(const pb::StartFightResponse& start, const Battle& battle)
{
    pb::EndFightRequest report = app.Proto->buildRequest(api::EndFight);
    // Stage, cards, pet and rewards are handed back as the start named them. The pet is left out
    // if its id is 0, so that no empty one is sent.
    report.set_section_id(start.section_id());
    *report.mutable_join_cards() = start.join_cards();
    if (start.join_pet().pet_id()) *report.mutable_join_pet() = start.join_pet();
    *report.mutable_rewards() = start.rewards();
    report.set_play_second(battle.seconds);
    report.set_timestamp(static_cast<int>(app.time()));
    report.set_win_flag(battle.won);
    report.set_star(battle.stars);
    std::vector<int> waves;
    for (const auto& wave : start.rewards()) waves.push_back(wave.card_id());
    // Signed last, because the signature covers the times, the company, the waves, the result and
    // the stars: a field of these that changed afterwards would no longer match. The waves are
    // joined by a bar, so 5 and 7 become 5|7, and the parts by &.
    report.set_verify(
        signatureOf(start.timestamp(), report.timestamp(), battle.seconds,
                    fmt::format("{}&{}&{}&{}", companyOf(report), fmt::join(waves, "|"),
                                report.win_flag(), report.star())));
    ask("the end of a fight", [&](auto then) {
        PublicApi::sendEndFight(report,
                                {forever, [then](const auto& reply) { then(agreed(reply)); }});
    });
}

// Sleeps until there is enough of it.
void Storyline::rest(int energy)
{
    // Eight hours in seconds. He sleeps in whole nights and looks again after each, so a small
    // lack costs as much time as a large one that a night makes good.
    constexpr int night = 8 * 60 * 60;
    while (client_.player().info().energy() < energy) {
        spend(night);
        returnHome();
    }
}

// He isn't idle, however long it takes.
void Storyline::spend(int seconds)
{
    client_.clock().advance(seconds);
    // Has to follow the jump of the clock. Set before it, the whole jump would count as time
    // without a touch.
    app.IdleWatch->setEndTouchTime();
}

void Storyline::returnHome()
{
    app.GameSession->setEnterMainScentype(Consts::BackToMainScene::Back);
    // The old scene may itself be a MainScene. Under another name it can't be taken for the new
    // one, and the wait below lasts until that has really come.
    client_.scene().setName("left");
    app.SceneManager->replaceByMain();
    client_.passUntilScene("MainScene");
}
