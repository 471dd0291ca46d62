/*
 * Answers the requests about chapters and stages: listing them, fighting in them and sweeping
 * them. A fight takes two requests. The first charges the energy and stores the enemies with their
 * drops in the player's fight; the second checks the report against that record and then pays for
 * a victory or returns energy after a defeat. The report runs inside answerOnce, which clears the
 * fight afterwards, so everything needed from it must be read before that. A sweep pays, draws and
 * rewards in a single request. Progress for each stage is kept in the player's sections and
 * decides what opens next and how many tries are left.
 */
#include "rules/Api.hpp"
#include "rules/Goods.hpp"
#include "rules/Limits.hpp"
#include "rules/Tasks.hpp"
#include "rules/definitions/StagePlan.hpp"
#include "server/Belongings.hpp"
#include "server/Features.hpp"
#include "server/Secrets.hpp"
#include "server/Server.hpp"
#include "server/Time.hpp"
#include "server/fights.hpp"
#include "server/hell.hpp"
#include "server/heroes.hpp"
#include "server/mail.hpp"
#include "server/pet.hpp"
#include "server/quest.hpp"

#include <fmt/format.h>
#include <fmt/ranges.h>

#include <algorithm>
#include <set>

namespace server {

namespace {

using Chapter = pb::DefineChapterItem;

constexpr int mostFighters = 5; // the main hero and four mercenaries

// Returns a copy, and an empty Section for a stage never entered, so callers read no win, no stars
// and no tries used. Looking a stage up this way adds nothing to the player's record.
Section progressOf(const Player& player, int section)
{
    const auto found = player.sections().find(section);
    return found == player.sections().end() ? Section() : found->second;
}

// The stages of a chapter, in the order they are played.
std::vector<const define::Section*> stagesOf(const Definitions& rules, int chapter)
{
    // The pointers lead into the rules themselves. The searches by address in isOpen and end
    // depend on that, so a copied section would not be found.
    std::vector<const define::Section*> stages;
    for (const auto& [id, section] : rules.sections)
        if (section.chapter_id == chapter) stages.push_back(&section);
    return stages;
}

// Only the last stage is looked at, since the ones before it had to be won to reach it. A chapter
// without stages never counts as finished.
bool isFinished(const Definitions& rules, const Player& player, int chapter)
{
    const auto stages = stagesOf(rules, chapter);
    return !stages.empty() && progressOf(player, stages.back()->section_id).won();
}

// Elite chapters open by level alone, those of heaven as soon as the level suffices for at least
// one of their stages. Any other chapter needs its predecessor finished, unless prev_id is 0 and
// it is the first.
bool isOpen(const Definitions& rules, const Player& player, const define::Chapter& chapter)
{
    const int level = player.info().level();
    if (chapter.type == Chapter::ELITE) return level >= LevelToOpenSystem::elite_dungeon;
    if (chapter.type == Chapter::PARADISE)
        return std::ranges::any_of(stagesOf(rules, chapter.chapter_id), [level](const auto* stage) {
            return level >= stage->lvRequire;
        });
    return chapter.prev_id == 0 || isFinished(rules, player, chapter.prev_id);
}

// Stages open one after another, elite ones with all stars of their normal twin, those of heaven by
// level alone.
bool isOpen(const Definitions& rules, const Player& player, const define::Section& section)
{
    // Hell has its own rule and must be told apart first, before the level check that the other
    // types share.
    if (section.type == Chapter::HELL) return isRoadOpen(rules, player, section);
    if (player.info().level() < section.lvRequire) return false;
    if (section.type == Chapter::PARADISE) return true;
    if (section.type == Chapter::ELITE)
        return player.info().level() >= LevelToOpenSystem::elite_dungeon &&
               progressOf(player, section.twin_id).star() == 3;
    // The third stage of a chapter needs the second one won. The first has nothing before it, so
    // place[-1] must not be read there; it depends on the chapter alone. The section has to come
    // from the rules, or the search finds nothing.
    const auto stages = stagesOf(rules, section.chapter_id);
    const auto place = std::ranges::find(stages, &section);
    const bool reached = place == stages.begin() || progressOf(player, place[-1]->section_id).won();
    return reached && isOpen(rules, player, rules.chapters.get(section.chapter_id));
}

// The first chapter of a type that isn't finished yet, or the last one there is.
const define::Chapter& currentChapter(const Definitions& rules, const Player& player, int type)
{
    // The search finds a chapter with no predecessor, and the loop then follows next_id from
    // there. With chapters 1, 2 and 3 in a row and only 1 finished, the answer is 2; with all
    // three finished it stays at 3, whose next_id is 0. A type without a first chapter is refused.
    const define::Chapter* current = nullptr;
    for (const auto& [id, chapter] : rules.chapters)
        if (chapter.type == type && chapter.prev_id == 0) current = &chapter;
    require(current, 4003);
    while (current->next_id && isFinished(rules, player, current->chapter_id))
        current = &rules.chapters.get(current->next_id);
    return *current;
}

pb::SectionItemPB describe(const Definitions& rules, const Player& player,
                           const define::Section& section)
{
    // A stage that was entered but never won is played and not finished: enter adds the entry to
    // the map, while only win sets the flag read here.
    const auto progress = progressOf(player, section.section_id);
    pb::SectionItemPB item;
    item.mutable_define_section()->set_section_id(section.section_id);
    item.set_is_played(player.sections().contains(section.section_id));
    item.set_can_play(isOpen(rules, player, section));
    item.set_is_finish(progress.won());
    item.set_star(progress.star());
    return item;
}

// A chapter with its stages, in either of the messages that carry one.
void describe(const Definitions& rules, const Player& player, const define::Chapter& chapter,
              auto& message)
{
    auto& item = *message.mutable_chapter_item();
    item.mutable_define_chapter()->set_chapter_id(chapter.chapter_id);
    item.mutable_define_chapter()->set_type(chapter.type);
    item.set_can_play(isOpen(rules, player, chapter));
    item.set_is_finish(isFinished(rules, player, chapter.chapter_id));
    message.set_chapter_id(chapter.chapter_id);
    message.set_previous_chapter_id(chapter.prev_id);
    message.set_next_chapter_id(chapter.next_id);
    // Each playable stage overwrites current_section_id, so the last playable one in order
    // remains. With stages 1 to 5 and only 1 to 3 open, the client is pointed to 3. If none is
    // open, the field stays unset.
    for (const auto* section : stagesOf(rules, chapter.chapter_id)) {
        auto& stage = *message.add_lists();
        stage = describe(rules, player, *section);
        if (stage.is_played()) item.set_is_played(1);
        if (stage.can_play()) message.set_current_section_id(section->section_id);
    }
}

// Of today. VIPs have more in the elite stages.
int triesLeft(const Definitions& rules, const Player& player, const define::Section& section)
{
    // A result of -1 means that the stage has no daily limit, while 0 means that the tries are
    // used up. Callers must keep the two apart.
    if (!section.timesPerDay) return -1;
    // An elite stage with 3 tries and a VIP level that grants 5 leaves 3 after two wins. The
    // larger number counts, not the sum, so a low VIP level never takes tries away.
    int tries = section.timesPerDay;
    if (section.type == Chapter::ELITE)
        tries = std::max(tries, rules.vips.get(player.info().vip()).weep_count);
    return std::max(0, tries - progressOf(player, section.section_id).times());
}

// Pays for a number of fights in a stage. Its tries of the day are counted by whoever wins them.
void enter(const Definitions& rules, Player& player, const define::Section& section, int fights)
{
    // Stages with a screen of their own are refused here, even when they are open.
    require(!section.hasOwnScreen() && isOpen(rules, player, section), 4005);
    const int left = triesLeft(rules, player, section);
    // The whole number of fights must fit into what is left, so a sweep of 4 with 3 tries left is
    // refused and not shortened.
    require(left < 0 || left >= fights, 4011);
    // Hell keeps a count of its own beside that of the stage. It rises on entry, whatever the
    // outcome, and is lowered again only when a fight is called off.
    if (section.type == Chapter::HELL) {
        require(hellTriesLeft(rules, player) >= fights, 4011);
        player.mutable_hell()->set_fights(player.hell().fights() + fights);
    }
    auto& info = *player.mutable_info();
    // Energy is charged for all fights at once: 5 fights at 6 points need 30 in hand.
    require(info.energy() >= section.energyRequire * fights, 4006);
    info.set_energy(info.energy() - section.energyRequire * fights);
    (*player.mutable_sections())[section.section_id]; // has been played, however it ends
}

// A defeat costs a single point of energy. The rest comes back.
void giveBackEnergy(pb::PlayerInfo& info, const define::Section& section)
{
    // A stage that costs 6 gives back 5. One that costs nothing gives back 0, as the lower bound
    // keeps the sum from becoming -1.
    info.set_energy(info.energy() + std::max(0, section.energyRequire - 1));
}

// What the enemies of a fight carry: any of the things that the stage shows, each by its chance.
std::vector<pb::DefineRewardItem> draw(Server& server, const std::vector<define::Reward>& possible)
{
    // Each reward is rolled on its own, so the result may hold none of them, some or all. The id
    // travels as text in the message, and bringHome turns it back into a number.
    std::vector<pb::DefineRewardItem> drops;
    for (const auto& reward : possible) {
        if (!server.lucky(reward.chance)) continue;
        auto& drop = drops.emplace_back();
        drop.set_type(reward.type);
        drop.set_id(std::to_string(reward.id));
        drop.set_num(reward.num);
    }
    return drops;
}

// Adds one entry for each wave, with the monster and how many of it come. The count matters later,
// when start picks the enemy that carries a drop.
void listWaves(const define::Section& section, auto* waves)
{
    for (const define::Wave& wave : define::Waves::parse(section.enemySetting)) {
        auto& entry = *waves->Add();
        entry.set_card_id(wave.monster_id);
        entry.set_count(wave.amount);
    }
}

// Any fighter whose time of rest isn't over refuses the whole fight. Somebody who never fell has a
// time of 0 and passes. The main hero is never marked by markFallen.
void checkFallen(Player& player, const pb::StartFightRequest& request, std::int64_t now)
{
    for (const auto& fighter : request.join_cards())
        require(heroOf(player, fighter.card_type()).hell_dead_time() + limit::secondsToRise <= now,
                4025);
}

// Charges for one fight, records it and tells the client what it will meet. The drops are decided
// now and kept in the player's fight, where lootOf looks them up when the report comes.
void start(Server& server, Player& player, const pb::StartFightRequest& request,
           pb::StartFightResponse& reply)
{
    const auto& section = server.rules.sections.get(request.section_id());
    enter(server.rules, player, section, 1);
    requireGoodMood(player, request.join_pet());
    // This clears the previous fight, so the waves and drops have to be added after it.
    beginFight(player, section.section_id, request.join_cards(), request.join_pet().pet_id(),
               server.now());
    auto& fight = *player.mutable_fight();
    if (section.type == Chapter::HELL) checkFallen(player, request, server.now());
    listWaves(section, fight.mutable_rewards());
    for (const auto& drop : draw(server, section.displayReward)) {
        // Without waves nobody could carry a drop, and the remainder below would divide by zero.
        if (fight.rewards().empty()) break;
        auto& wave =
            *fight.mutable_rewards(static_cast<int>(server.random() % fight.rewards_size()));
        auto& enemy = *wave.add_enemy_rewards();
        // Enemies are numbered from 0, so a wave of 4 gives 0 to 3. A wave with a count of 0 is
        // treated as one enemy, again to avoid dividing by zero. Several drops may fall to the
        // same enemy, each as an entry of its own.
        enemy.set_index(static_cast<int>(server.random() % std::max(1, wave.count())));
        *enemy.add_reward_list() = drop;
    }
    reply.set_section_id(section.section_id);
    *reply.mutable_join_cards() = request.join_cards();
    *reply.mutable_join_pet() = request.join_pet();
    *reply.mutable_rewards() = fight.rewards();
    reply.mutable_sectionitem()->set_section_id(section.section_id);
    // The client needs this very moment again, because the signature of its report begins with it.
    reply.set_timestamp(fight.started());
}

// The report of a fight is signed with what only this client and the server know.
std::string signatureOf(const pb::EndFightRequest& report, const Player& player)
{
    // The order of the parts and both separators belong to the agreement with the client: heroes 3
    // and 8 appear as 3|8 between two ampersands. The start and the ticket come from the stored
    // fight and not from the report, so a report made for another fight doesn't match.
    std::vector<int> heroes, waves;
    for (const auto& hero : report.join_cards()) heroes.push_back(hero.card_type());
    for (const auto& wave : report.rewards()) waves.push_back(wave.card_id());
    const auto pet = report.has_join_pet() ? std::to_string(report.join_pet().pet_id()) : "";
    return sha1(fmt::format("{}&{}&{}&{}&{}&{}&{}&{}&{}&{}&{}", player.fight().started(),
                            report.timestamp(), report.play_second(), player.info().player_id(),
                            player.info().user_id(), player.fight().ticket(),
                            fmt::join(heroes, "|"), pet, fmt::join(waves, "|"), report.win_flag(),
                            report.star()));
}

// The heroes of a fight, each as its experience has left it.
void growHeroes(const Definitions& rules, Player& player, int experience, const auto& fighters,
                auto* grown)
{
    // A hero named twice would gain experience twice. Sweeps rely on this check, as their company
    // isn't compared with a stored fight.
    std::set<int> together;
    for (const auto& fighter : fighters) {
        require(together.insert(fighter.card_type()).second && together.size() <= mostFighters,
                1001);
        auto& hero = heroOf(player, fighter.card_type());
        const bool grew = addExperience(rules, player, hero, experience);
        // The client's card is sent back with star, level and experience replaced by the server's
        // values. The gain is shown as 0 if addExperience reports no growth.
        auto& card = *grown->Add();
        card = fighter;
        card.set_star(hero.star());
        card.set_level(hero.level());
        card.set_exp(hero.exp());
        card.set_delta_xp(grew ? experience : 0);
    }
}

// Only what this fight's enemies carried can be brought home.
std::vector<pb::DefineRewardItem> lootOf(const Fight& fight, const pb::EndFightRequest& report)
{
    // Waves are matched by position and enemies by index. If wave 0 has a drop at enemy 1 and the
    // report names 1, 1 and 7, that drop comes home once: the loop runs over the stored enemies,
    // so repeated or unknown indices add nothing. Waves beyond the stored ones are ignored.
    std::vector<pb::DefineRewardItem> loot;
    for (int wave = 0; wave < std::min(fight.rewards_size(), report.rewards_size()); ++wave)
        for (const auto& enemy : fight.rewards(wave).enemy_rewards())
            if (std::ranges::count(report.rewards(wave).enemy_rewards(), enemy.index(),
                                   &pb::EnemyRewardPB::index))
                loot.insert(loot.end(), enemy.reward_list().begin(), enemy.reward_list().end());
    return loot;
}

void bringHome(const Definitions& rules, Player& player,
               const std::vector<pb::DefineRewardItem>& loot, auto* lines)
{
    for (const auto& gift : loot) {
        // Only gifts for which a number comes back are listed in the answer.
        auto line = giveOrSend(rules, player, gift.type(), std::stoi(gift.id()), gift.num());
        if (line.num()) *lines->Add() = std::move(line);
    }
}

// Quests ask for wins in general, and for those that are harder to come by.
void countWin(const Definitions& rules, Player& player, const define::Section& section, int stars)
{
    // One victory may count several times: an elite stage won with 3 stars adds to win, shine and
    // winElite.
    const auto count = [&](int task) { countTask(rules, player, task, section.section_id, 1); };
    count(task::win);
    if (stars == 3) count(task::shine);
    if (section.type == Chapter::ELITE) count(task::winElite);
    if (section.type == Chapter::HELL) count(task::winHell);
}

// What a won fight brings at a stage; VIPs have more of it.
struct Pay
{
    // The VIP values are percentages on top of the plain reward: 500 coins with a coin_multiply of
    // 100 become 1000. Fractions are cut off.
    Pay(const Definitions& rules, const Player& player, const define::Section& section)
    {
        const auto& vip = rules.vips.get(player.info().vip());
        coins = static_cast<int>(section.coinReward * (1 + vip.coin_multiply / 100));
        experience = static_cast<int>(section.xpReward * (1 + vip.exp_multiply / 100));
    }
    int coins, experience;
};

// A victory is one of the tries of the day on which its fight began. Sweeps may have used up the
// last one meanwhile.
void countTry(const Server& server, Player& player, const define::Section& section)
{
    // A fight begun yesterday and reported today leaves today's tries alone.
    if (player.fight().started() < startOfDay(server.now())) return;
    // Only 0 is refused here; -1 stands for a stage without a limit and passes.
    require(triesLeft(server.rules, player, section) != 0, 4011);
    auto& progress = (*player.mutable_sections())[section.section_id];
    progress.set_times(progress.times() + 1);
}

void win(const Server& server, Player& player, const define::Section& section,
         const pb::EndFightRequest& report, pb::EndFightResponse& reply)
{
    const auto& rules = server.rules;
    // This may refuse the victory, so it comes before any progress or reward is written.
    countTry(server, player, section);
    auto& progress = (*player.mutable_sections())[section.section_id];
    // Both flags compare with the old progress and must be set before it changes, or no win would
    // ever be the first.
    reply.set_isfirstwin(!progress.won());
    reply.set_isfirstfullstar(report.star() == 3 && progress.star() < 3);
    progress.set_won(true);
    // The best result stays: 3 stars followed by a win with 2 remain 3. The clamp keeps a reported
    // number outside 0 to 3 out of the record.
    progress.set_star(std::max(progress.star(), std::clamp(report.star(), 0, 3)));
    countWin(rules, player, section, report.star());

    const Pay pay(rules, player, section);
    Belongings belongings(rules, player);
    belongings.give(pb::DefineRewardItem::COIN, 0, pay.coins);
    // Otherwise fights would pay for the energy of more fights, without end.
    if (reply.isfirstwin()) belongings.give(pb::DefineRewardItem::CASH, 0, section.cashReward);
    reply.set_coinreward(pay.coins);
    growHeroes(rules, player, pay.experience, report.join_cards(), reply.mutable_join_cards());
    // The client shows what the first enemy of the first wave has.
    bringHome(rules, player, lootOf(player.fight(), report),
              reply.add_rewards()->add_enemy_rewards()->mutable_reward_list());
}

// Nothing may be paid before this has passed. A missing fight or another stage gives 4012; a wrong
// signature, company, pet or length of time gives 4013.
void checkReport(const pb::EndFightRequest& report, const Player& player, std::int64_t now)
{
    const auto& fight = player.fight();
    require(player.has_fight() && fight.section_id() == report.section_id(), 4012);
    require(report.verify() == signatureOf(report, player), 4013);
    require(isSameFight(player, report.section_id(), report.join_cards(),
                        report.join_pet().pet_id(), report.play_second(), now),
            4013);
}

// A mercenary who has fallen in hell needs an hour before going there again.
void markFallen(Player& player, const pb::EndFightRequest& report, std::int64_t now)
{
    // The rest is counted from the end of the fight and not from the arrival of the report. A
    // fight begun at 1000 that lasted 90 seconds ends at 1150 here, even if the report comes at
    // 5000.
    const auto ended = static_cast<int>(endOfFight(player, report.play_second(), now));
    const int main = player.info().maincard().cardinfo().card_type();
    // A report without hit points would read as 0, so has_current_hp must be asked before the
    // value means a fall.
    for (const auto& fighter : report.join_cards())
        if (fighter.card_type() != main && fighter.has_current_hp() && fighter.current_hp() <= 0)
            heroOf(player, fighter.card_type()).set_hell_dead_time(ended);
}

// Settles a fight from its report. The stored fight is left in place, since answerOnce still needs
// it and clears it afterwards.
void end(const Server& server, Player& player, const pb::EndFightRequest& report,
         pb::EndFightResponse& reply)
{
    checkReport(report, player, server.now());
    const auto& rules = server.rules;
    const auto& section = rules.sections.get(report.section_id());
    if (report.win_flag())
        win(server, player, section, report, reply);
    else {
        giveBackEnergy(*player.mutable_info(), section);
        // With 0 experience nobody gains anything, but the reply still lists the heroes as they
        // stand.
        growHeroes(rules, player, 0, report.join_cards(), reply.mutable_join_cards());
    }
    // Heroes may fall in a victory too, so this follows either outcome.
    if (section.type == Chapter::HELL) markFallen(player, report, server.now());

    reply.set_section_id(section.section_id);
    // Read after win has counted the try, so the client sees the new number.
    reply.set_remain_number(triesLeft(rules, player, section));
    *reply.mutable_join_pet() =
        takeToFight(rules, player, report.join_pet(), report.win_flag() ? section.xpReward : 0);
    *reply.mutable_player_info() = player.info();
    auto& item = *reply.mutable_sectionitem();
    item.set_section_id(section.section_id);
    item.set_chapter_id(section.chapter_id);
    item.set_type(section.type);
    item.set_drawtype(std::to_string(section.drawType));
    const auto stages = stagesOf(rules, section.chapter_id);
    // The section comes from the rules and is therefore found, which makes the step forward end at
    // stages.end() at the furthest. After the last stage of a chapter no next one is sent.
    const auto next = std::ranges::find(stages, &section) + 1;
    if (next != stages.end()) *reply.mutable_next_section() = describe(rules, player, **next);
}

// Repeats a mastered stage without a fight. It brings coins, experience and drops for each round,
// but changes neither stars nor the won flag and pays no cash.
void sweep(Server& server, Player& player, const pb::SectionSweepRequest& request,
           pb::SectionSweepResponse& reply)
{
    const auto& section = server.rules.sections.get(request.section_id());
    const bool inHell = section.type == Chapter::HELL;
    // In hell a cleared floor is enough; elsewhere the stage must have all 3 stars.
    const bool mastered = inHell ? isFloorCleared(server.rules, player, section)
                                 : progressOf(player, section.section_id).star() == 3;
    // The number must be positive, because a negative one would make enter add energy instead of
    // taking it.
    require(request.num() > 0 && mastered, 4012);
    require(player.info().level() >= LevelToOpenSystem::PVE_sweep, 7171);
    enter(server.rules, player, section, request.num());
    auto& progress = (*player.mutable_sections())[section.section_id];
    // All rounds are counted at once. No report follows that could count them, and enter has
    // already made sure that enough tries are left.
    progress.set_times(progress.times() + request.num());
    Belongings belongings(server.rules, player);
    if (!inHell) belongings.take(item::sweepTicket, request.num());
    countTask(server.rules, player, task::sweep, section.section_id, request.num());
    const Pay pay(server.rules, player, section);
    // Experience is given round by round, so each entry shows the heroes as they stood after that
    // round.
    for (int fight = 1; fight <= request.num(); ++fight) {
        auto& item = *reply.add_sweep_list();
        item.set_index(fight);
        item.set_coinreward(pay.coins);
        belongings.give(pb::DefineRewardItem::COIN, 0, pay.coins);
        growHeroes(server.rules, player, pay.experience, request.join_cards(),
                   item.mutable_join_cards());
        // The mood is asked before every outing, so a later round can still refuse the sweep.
        requireGoodMood(player, request.join_pet());
        *item.mutable_join_pet() =
            takeToFight(server.rules, player, request.join_pet(), section.xpReward);
        bringHome(server.rules, player, draw(server, section.sweepReward()),
                  item.mutable_reward_list());
        for (auto& line : *item.mutable_reward_list())
            line.set_name(line.type() == pb::DefineRewardItem::EQPT ? "eqpt" : "prop");
    }
    reply.set_section_id(section.section_id);
    reply.set_remain_number(triesLeft(server.rules, player, section));
    if (inHell) reply.set_hell_challenge_times(hellTriesLeft(server.rules, player));
    *reply.mutable_player_info() = player.info();
}

// Covers normal and elite chapters only. The current chapter is asked for only if the group has
// any, since currentChapter refuses a type without chapters, and that would spoil the whole
// answer.
pb::PlayerChapterPB chaptersOf(const Definitions& rules, const Player& player)
{
    pb::PlayerChapterPB all;
    for (const int type : {Chapter::NORMAL, Chapter::ELITE}) {
        auto& group = type == Chapter::NORMAL ? *all.mutable_normal() : *all.mutable_elite();
        for (const auto& [id, chapter] : rules.chapters)
            if (chapter.type == type) describe(rules, player, chapter, *group.add_chapters());
        if (group.chapters_size())
            group.set_current_chapter_id(currentChapter(rules, player, type).chapter_id);
    }
    return all;
}

} // namespace

// The handlers hold references to the server and its rules, which must outlive them.
void answerCampaign(Server& server)
{
    const auto& rules = server.rules;

    server.on(api::PlayerChapterInfo,
              [&](Player& player, const pb::CommonRequest&, pb::PlayerChapterInfoResponse& reply) {
                  *reply.mutable_player_chapter() = chaptersOf(rules, player);
              });

    server.on(api::PlayerInfoExt,
              [&](Player& player, const pb::CommonRequest&, pb::PlayerInfoExtResponse& reply) {
                  // This may return energy and tries, so it has to run before the player's records
                  // are copied into the reply.
                  comeHome(rules, player, server.now());
                  *reply.mutable_player_info() = player.info();
                  *reply.mutable_player_bag() = Belongings(rules, player).bag();
                  *reply.mutable_player_formation() = player.formation();
                  *reply.mutable_player_chapter() = chaptersOf(rules, player);
              });

    server.on(api::ListStages, [&](Player& player, const pb::SectionListRequest& request,
                                   pb::SectionListResponse& reply) {
        // The current chapter follows the requested type, even when a certain chapter is asked
        // for. A chapter_id of 0 asks for the current one.
        const auto& current = currentChapter(rules, player, request.type());
        const auto& chapter =
            request.chapter_id() ? rules.chapters.get(request.chapter_id()) : current;
        reply.set_type(chapter.type);
        reply.set_current_chapter_id(current.chapter_id);
        describe(rules, player, chapter, reply);
    });

    server.on(api::GetSectionDetail, [&](Player& player, const pb::SectionDetailRequest& request,
                                         pb::SectionDetailResponse& reply) {
        const auto& section = rules.sections.get(request.section_id());
        *reply.mutable_section_item() = describe(rules, player, section);
        reply.set_remain_number(triesLeft(rules, player, section));
    });

    server.on(api::StartFight,
              [&](Player& player, const pb::StartFightRequest& request,
                  pb::StartFightResponse& reply) { start(server, player, request, reply); });
    server.on(api::EndFight,
              [&](Player& player, const pb::EndFightRequest& request, pb::EndFightResponse& reply) {
                  // A report sent again gets the stored reply, and end isn't run a second time.
                  answerOnce(player, request, reply, [&] { end(server, player, request, reply); });
              });
    server.on(api::SectionSweep,
              [&](Player& player, const pb::SectionSweepRequest& request,
                  pb::SectionSweepResponse& reply) { sweep(server, player, request, reply); });
    server.on(api::EnergyLack, [](Player&, const pb::CommonRequest&, pb::CommonResponse&) {});
}

} // namespace server
