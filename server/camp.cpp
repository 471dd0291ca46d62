/*
 * Runs a daily contest between two camps, in which players break the other camp's gate and tower
 * or hold their own. A player signs up once, then each fight goes through start and end: start
 * picks opponents and marks the fight as open, end checks the report, adds the damage and moves
 * the walls. The walls are kept for each player in his CampDay, which startDayOfCamp resets, while
 * damage and level are scores filed by day. Rankings are worked out anew on each request from
 * those scores and from computed players of the house. The reward goes by the ranking of the day
 * before.
 */
#include "server/camp.hpp"

#include "rules/Api.hpp"
#include "rules/Camp.hpp"
#include "server/Belongings.hpp"
#include "server/Contest.hpp"
#include "server/Features.hpp"
#include "server/Secrets.hpp"
#include "server/Time.hpp"
#include "server/arena.hpp"
#include "server/fights.hpp"

#include <fmt/format.h>
#include <fmt/ranges.h>

#include <algorithm>
#include <cstdlib>
#include <limits>

namespace server {

namespace {

// Sides are numbered from 1 to this; a side of 0 means that the player hasn't joined a camp.
constexpr int camps = 2;
constexpr int secondsBetweenFights = 180;
constexpr int autoCash = 20;
constexpr int speedUpCash = 20;
constexpr int mostOpponents = 20;

// --- Gate and tower

// A good team of this level breaks both in five or six fights.
CampWalls wallsAt(int level)
{
    CampWalls full;
    full.set_gate(1200 * level * level);
    full.set_tower(3600 * level * level);
    return full;
}

// What the next fight is about: the other camp's, or what the player defends. There, others have
// broken a third of what he left.
CampWalls wallsToFightFor(const CampDay& today, const CampWalls& full)
{
    // Losses are stored, not what still stands. With a full gate of 120000 and 30000 lost, an
    // attacker finds 90000 and a defender 60000. A loss above the full size counts as nothing
    // left.
    const CampWalls& lost = today.defends() ? today.ours() : today.theirs();
    const auto standing = [&](int whole, int broken) {
        const int rest = std::max(0, whole - broken);
        return today.defends() ? rest - rest / 3 : rest;
    };
    CampWalls left;
    left.set_gate(standing(full.gate(), lost.gate()));
    left.set_tower(standing(full.tower(), lost.tower()));
    return left;
}

// --- The two camps

int damageOn(const Player& player, std::int64_t day)
{
    return scoreIn(player.camp().damage(), day);
}

// The level that counts for a day: whoever rises later on neither loses his place nor finds the
// walls grown.
int levelOn(const Player& player, std::int64_t day)
{
    // The first fight finished on a day records the level, and later ones find it here. A score of
    // 0 stands for no record, and then the current level counts.
    const int level = scoreIn(player.camp().levels(), day);
    return level ? level : player.info().level();
}

// The players of the house are at it all day long. The best of them does damage for the player's
// level, the second half of it, and so on.
std::vector<Ranked> rankingOf(const Server& server, const Player& player, std::int64_t day)
{
    constexpr double secondsADay = 24 * 60 * 60;
    // For a player of level 10 the best is 800000. At noon the share is 0.5, so number 4 of the
    // house has 0.5 * 800000 / 4 = 100000. After 24 hours the share stays at 1.
    const double share = std::min(1.0, static_cast<double>(server.now() - day) / secondsADay);
    // The house is measured by this player's own level, so two players can see different rankings
    // of the same day.
    const int level = levelOn(player, day);
    const int best = 8000 * level * level;
    const auto damage = [day](const Player& one) { return damageOn(one, day); };
    const auto ofHouse = [share, best](int number) {
        return static_cast<int>(share * best / number);
    };
    return ranking(server, player, damage, ofHouse);
}

// Half of the house is in each.
int sideOfHouse(int number)
{
    // Odd numbers go to side 2, even ones to side 1.
    return number % camps + 1;
}

int secondsToRest(const Player& player, std::int64_t now)
{
    return static_cast<int>(std::max<std::int64_t>(0, player.camp().ready() - now));
}

pb::HeavenGatePlayerPB describe(const Server& server, const Player& player)
{
    const std::int64_t today = dayOf(server.now()).running;
    auto view = rivalOf<pb::HeavenGatePlayerPB>(player);
    view.set_camp(player.camp().side());
    view.set_damage(damageOn(player, today));
    view.set_ranking(placeOf(rankingOf(server, player, today), player));
    view.mutable_data()->set_battle_count_down(secondsToRest(player, server.now()));
    view.mutable_data()->set_is_buy_auto(player.camp().today().automatic());
    return view;
}

// Players of the other camp, nearest in level first, in random order among equals. Defenders fight
// beside their own gate, and high levels use that well: they meet players a little ahead of them.
std::vector<pb::HeavenGatePlayerPB> opponentsOf(Server& server, const Player& player, int wanted)
{
    std::vector<pb::HeavenGatePlayerPB> all;
    const auto add = [&all](const Player& one, int side) {
        all.push_back(rivalOf<pb::HeavenGatePlayerPB>(one));
        all.back().set_camp(side);
    };
    const int mine = player.camp().side();
    // Players without a camp have side 0 and are left out by the middle condition, as they would
    // otherwise pass for the other side.
    for (const auto& [id, one] : server.players.all())
        if (one.server_id() == player.server_id() && one.camp().side() && one.camp().side() != mine)
            add(one, one.camp().side());
    for (int number = 1; number <= playersOfTheHouse; ++number)
        if (sideOfHouse(number) != mine) add(houseAt(server.rules, number), sideOfHouse(number));
    // The shuffle has to come before the sort, and the sort has to be stable: that keeps equals in
    // their random order.
    std::ranges::shuffle(all, server.random);
    constexpr int learned = 30;
    int level = player.info().level();
    // A defender of level 50 is matched as 50 + (50 - 30) / 5 = 54. The division drops the rest,
    // so up to level 34 nothing changes.
    if (player.camp().today().defends()) level += std::max(0, level - learned) / 5;
    std::ranges::stable_sort(all, {},
                             [level](const auto& one) { return std::abs(one.level() - level); });
    // A negative number would become a huge size in this cast and cut nothing off; start passes 1
    // to 20.
    all.resize(std::min(all.size(), static_cast<std::size_t>(wanted)));
    return all;
}

// --- Fights

void requireCamp(const Server& server, const Player& player)
{
    require(player.info().level() >= server.rules.sections.get(camp::section).lvRequire, 4104);
    require(player.camp().side(), 1001);
}

void start(Server& server, Player& player, const pb::HeavenGateStartFightRequest& request,
           pb::HeavenGateStartFightResponse& reply)
{
    requireCamp(server, player);
    require(request.section_id() == camp::section && request.how_many() > 0, 1001);
    require(secondsToRest(player, server.now()) == 0, 4406);
    beginContest(player, camp::section, request.player_info(), server.now());
    // Marks the fight as one that may move the walls. startDayOfCamp clears the mark with the rest
    // of the day, so a fight carried over midnight leaves the new walls alone.
    player.mutable_camp()->mutable_today()->set_fighting(true);
    for (auto& opponent : opponentsOf(server, player, std::min(request.how_many(), mostOpponents)))
        *reply.add_opponent_list_info() = std::move(opponent);
    reply.set_is_attacker(!player.camp().today().defends());
    reply.set_limit_time(server.rules.sections.get(camp::section).playSecond);
    reply.set_timestamp(player.fight().started());
}

std::string signatureOf(const pb::HeavenGateEndFightRequest& report, const Player& player)
{
    std::vector<int> heroes;
    // The heroes enter in the order of the report, so types 3 and 7 read 3|7. The text joins
    // figures from the report with the start, ticket and ids kept here; a pet id of 0 leaves the
    // last field empty.
    for (const auto& hero : report.player_info().join_cards()) heroes.push_back(hero.card_type());
    const int pet = report.player_info().join_pet().pet_id();
    return sha1(fmt::format("{}&{}&{}&{}&{}&{}&{}&{}", player.fight().started(), report.timestamp(),
                            report.play_second(), player.info().player_id(),
                            player.info().user_id(), player.fight().ticket(),
                            fmt::join(heroes, "|"), pet ? std::to_string(pet) : ""));
}

// More than any such team does in this time: the best come to a third of it.
int mostDamage(const Definitions& rules, const Player& player, int seconds)
{
    const double strength = strengthOf(rules, player, contestLineUp(player));
    // The cap keeps the product within the range of an int before the cast.
    return static_cast<int>(std::min(1e8, strength * seconds));
}

// What is left of a building: the player breaks or repairs only as much as he did damage.
int held(int reported, int before, int full, bool defends, int& work)
{
    // The reported value is moved into the reach of work. An attacker with 100000 work who reports
    // 0 for a gate at 90000 gets 0 and keeps 10000. A defender with 50000 who reports 120000 for a
    // gate at 60000 gets 110000 and keeps nothing. Changes against the player's own side cost no
    // work.
    const int after = defends ? std::clamp(reported, 0, std::min(full, before + work))
                              : std::clamp(reported, std::max(0, before - work), full);
    work -= std::max(0, defends ? after - before : before - after);
    return after;
}

void end(Server& server, Player& player, const pb::HeavenGateEndFightRequest& report,
         pb::HeavenGateEndFightResponse& reply)
{
    const auto& me = report.player_info();
    require(report.verify() == signatureOf(report, player) &&
                isSameFight(player, camp::section, me.join_cards(), me.join_pet().pet_id(),
                            report.play_second(), server.now()),
            4413);
    auto& camp = *player.mutable_camp();
    // Reported damage counts from 0 up to what the line-up could do in the reported time. The same
    // figure later limits the change to the walls.
    const int damage =
        std::clamp(me.damage(), 0, mostDamage(server.rules, player, report.play_second()));
    const Period day = dayOf(server.now());
    setScore(*camp.mutable_levels(), day, levelOn(player, day.running));
    // The sum is formed in 64 bits and held at the largest int, so a long day of fights can't
    // overflow the score.
    const auto sum = static_cast<std::int64_t>(damageOn(player, day.running)) + damage;
    setScore(*camp.mutable_damage(), day,
             static_cast<int>(std::min<std::int64_t>(sum, std::numeric_limits<int>::max())));
    camp.set_ready(endOfFight(player, report.play_second(), server.now()) + secondsBetweenFights);

    // After midnight gate and tower are whole again, also for fights begun before.
    if (auto& today = *camp.mutable_today(); today.fighting()) {
        const CampWalls full = wallsAt(levelOn(player, day.running));
        const CampWalls before = wallsToFightFor(today, full);
        const bool defends = today.defends();
        // Gate and tower share this one budget, and held lowers it. The gate comes first, so the
        // tower gets what the gate left over.
        int work = damage;
        auto& lost = defends ? *today.mutable_ours() : *today.mutable_theirs();
        lost.set_gate(full.gate() -
                      held(report.gate_current_hp(), before.gate(), full.gate(), defends, work));
        lost.set_tower(full.tower() - held(report.tower_current_hp(), before.tower(), full.tower(),
                                           defends, work));
        today.set_fighting(false);
        const auto& theirs = today.theirs();
        // Both buildings must be gone. From then on wallsToFightFor reads the player's own losses,
        // so his first defence of the day begins with a third of the walls broken.
        if (theirs.gate() >= full.gate() && theirs.tower() >= full.tower())
            today.set_defends(true); // there is nothing left to attack
    }
    *reply.mutable_player_info() = describe(server, player);
}

} // namespace

void startDayOfCamp(Player& player, std::int64_t now)
{
    CampDay& today = *player.mutable_camp()->mutable_today();
    // Clears the losses on both sides, the paid automatic mode and the mark of an open fight.
    // Side, rest time and the scores for damage and level lie outside today and stay.
    today.Clear();
    // The role at the start of the day alternates: defence on odd day numbers, attack on even
    // ones.
    today.set_defends(dayNumber(now) % 2);
}

void answerCamp(Server& server)
{
    const auto& rules = server.rules;

    server.on(api::HeavenGateIsHaveCamp, [](Player& player, const pb::CommonRequest&,
                                            pb::HeavenGateIsHaveCampResponse& reply) {
        reply.set_is_have_camp(player.camp().side() != 0);
    });

    server.on(api::HeavenGateSignUp, [&](Player& player, const pb::HeavenGateSignUpRequest& request,
                                         pb::HeavenGateSignUpResponse&) {
        // requireCamp wouldn't do here, as it demands the very side that is chosen below.
        require(player.info().level() >= rules.sections.get(camp::section).lvRequire, 4104);
        require(!player.camp().side(), 1001);
        require(request.camp_type() >= 1 && request.camp_type() <= camps, 1001);
        player.mutable_camp()->set_side(request.camp_type());
    });

    server.on(api::HeavenGateFightPrepare,
              [&](Player& player, const pb::HeavenGateFightPrepareRequest&,
                  pb::HeavenGateFightPrepareResponse& reply) {
                  requireCamp(server, player);
                  const std::int64_t day = dayOf(server.now()).running;
                  const CampWalls full = wallsAt(levelOn(player, day));
                  const CampWalls left = wallsToFightFor(player.camp().today(), full);
                  reply.set_gate_current_blood(left.gate());
                  reply.set_gate_total_blood(full.gate());
                  reply.set_tower_current_blood(left.tower());
                  reply.set_tower_total_blood(full.tower());
                  *reply.mutable_player_info() = describe(server, player);
                  reply.set_auto_cash(autoCash);
                  reply.set_speed_up_cash(speedUpCash);
                  reply.set_wait_count_down(0);
                  reply.set_can_play(true);
              });

    server.on(
        api::HeavenGatePersonalRankingList,
        [&](Player& player, const pb::HeavenGatePersonalRankingListRequest& request,
            pb::HeavenGatePersonalRankingListResponse& reply) {
            requireCamp(server, player);
            const Period day = dayOf(server.now());
            const auto all = rankingOf(server, player, day.running);
            // Places count from 1 and are cut to the list: a request for 0 to 10 with 7 entries
            // gives 1 to 7, and a range beyond the end gives an empty reply.
            const int last = std::min(request.to_ranking(), static_cast<int>(all.size()));
            for (int place = std::max(1, request.from_ranking()); place <= last; ++place) {
                const Ranked& one = all[static_cast<std::size_t>(place - 1)];
                const Player ranked = playerOf(rules, one);
                auto& line = *reply.add_player_ranking_info();
                line = rivalOf<pb::HeavenGatePlayerPB>(ranked);
                line.set_camp(one.house ? sideOfHouse(one.house) : ranked.camp().side());
                line.set_ranking(place);
                line.set_damage(one.score);
            }
            // The list above shows the running day, but the reward depends on the place in the
            // last one.
            reply.set_can_get_reward(hasReward(
                rules, player.camp().damage(), day,
                define::RankReward::campKey(placeOf(rankingOf(server, player, day.last), player))));
        });

    server.on(api::HeavenGateAuto, [&](Player& player, const pb::HeavenGateAutoRequest& request,
                                       pb::HeavenGateAutoResponse&) {
        requireCamp(server, player);
        // The price must be the one sent with the preparation, and a second purchase on the same
        // day is refused before any cash is taken.
        require(request.cash() == autoCash && !player.camp().today().automatic(), 1001);
        Belongings(rules, player).payCash(autoCash);
        player.mutable_camp()->mutable_today()->set_automatic(true);
    });

    server.on(api::HeavenGateSpeedUp,
              [&](Player& player, const pb::HeavenGateSpeedUpRequest& request,
                  pb::HeavenGateSpeedUpResponse&) {
                  require(request.cash() == speedUpCash, 1001);
                  // Without a rest to skip, the request is refused before it costs anything.
                  require(secondsToRest(player, server.now()) > 0, 1001);
                  Belongings(rules, player).payCash(speedUpCash);
                  player.mutable_camp()->clear_ready();
              });

    server.on(
        api::HeavenGateStartFight,
        [&](Player& player, const pb::HeavenGateStartFightRequest& request,
            pb::HeavenGateStartFightResponse& reply) { start(server, player, request, reply); });
    server.on(api::HeavenGateEndFight,
              [&](Player& player, const pb::HeavenGateEndFightRequest& report,
                  pb::HeavenGateEndFightResponse& reply) {
                  // Each run of end adds the damage to the day's score, so the call goes through
                  // answerOnce.
                  answerOnce(player, report, reply, [&] { end(server, player, report, reply); });
              });
}

std::vector<define::Reward> takeCampReward(const Server& server, Player& player)
{
    const Period day = dayOf(server.now());
    // The place is found before takeReward gets hold of the damage score, because the ranking
    // reads that same score. Day and key have to match those given to hasReward in the ranking
    // list, or the client is promised something else than it gets.
    const int place = placeOf(rankingOf(server, player, day.last), player);
    return takeReward(server.rules, *player.mutable_camp()->mutable_damage(), day,
                      define::RankReward::campKey(place));
}

} // namespace server
