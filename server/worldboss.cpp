#include "server/worldboss.hpp"

#include "rules/Api.hpp"
#include "rules/Tasks.hpp"
#include "server/Belongings.hpp"
#include "server/Features.hpp"
#include "server/Ranking.hpp"
#include "server/Secrets.hpp"
#include "server/Time.hpp"
#include "server/fights.hpp"
#include "server/quest.hpp"

#include <fmt/format.h>
#include <fmt/ranges.h>

#include <algorithm>

namespace server {

namespace {

// The bosses take turns, one a day, and are at home for half an hour at noon and in the evening.
constexpr int openHours[] = {12, 20};
constexpr int secondsAnHour = 60 * 60;
constexpr int secondsAtHome = secondsAnHour / 2;
constexpr int shownPlayers = 3;
constexpr int valley = 50901;    // where they hide
constexpr int mostExploit = 500; // that one fight can earn

int secondsOfDay(std::int64_t now)
{
    const std::tm clock = localTime(now);
    return (clock.tm_hour * 60 + clock.tm_min) * 60 + clock.tm_sec;
}

int secondsToOpen(std::int64_t now)
{
    const int today = secondsOfDay(now);
    for (const int hour : openHours) {
        if (today < hour * secondsAnHour) return hour * secondsAnHour - today;
        if (today < hour * secondsAnHour + secondsAtHome) return 0;
    }
    return (24 + openHours[0]) * secondsAnHour - today;
}

// When the boss came home last. What was earned in an earlier event counts no more.
std::int64_t lastEvent(std::int64_t now)
{
    const int today = secondsOfDay(now);
    int since = today + (24 - openHours[1]) * secondsAnHour; // yesterday evening
    for (const int hour : openHours)
        if (today >= hour * secondsAnHour) since = today - hour * secondsAnHour;
    return now - since;
}

int exploitOf(const Player& player, std::int64_t event)
{
    return player.boss().event() == event ? player.boss().exploit() : 0;
}

int bossOfTheDay(const Definitions& rules, std::int64_t now)
{
    return localTime(now).tm_yday % static_cast<int>(rules.worldBosses.size()) + 1;
}

pb::WorldBossPB describe(const Definitions& rules, const Player& player, int id, std::int64_t now)
{
    const auto& row = rules.worldBosses.get(id);
    const auto& card = rules.cards.get(row.boss_id);
    pb::WorldBossPB boss;
    boss.set_server_id(player.server_id());
    boss.set_id(id);
    boss.set_boss_id(row.boss_id);
    boss.set_boss_name(card.card_name);
    boss.set_boss_hp(static_cast<int>(card.base_hp));
    boss.set_open_countdown(secondsToOpen(now));
    if (boss.open_countdown() == 0)
        boss.set_close_countdown(secondsAtHome - secondsOfDay(now) % secondsAnHour);
    return boss;
}

// The best of the last event first.
std::vector<const Player*> ranking(const Server& server, const Player& player)
{
    const auto event = lastEvent(server.now());
    return rankingBy([event](const Player& one) { return exploitOf(one, event); }, server, player);
}

std::string signatureOf(const pb::WorldBossEndFightRequest& report, const Player& player)
{
    std::vector<int> heroes, monsters;
    for (const auto& hero : report.join_cards()) heroes.push_back(hero.card_type());
    for (const auto& wave : report.rewards()) monsters.push_back(wave.card_id());
    return sha1(fmt::format("{}&{}&{}&{}&{}&{}&{}&{}", player.boss().started(), report.timestamp(),
                            report.play_second(), player.info().player_id(),
                            player.info().user_id(), report.api().ticket(), fmt::join(heroes, "|"),
                            fmt::join(monsters, "|")));
}

void endHunt(const Server& server, Player& player, const pb::WorldBossEndFightRequest& report,
             pb::WorldBossEndFightResponse& reply)
{
    auto& boss = *player.mutable_boss();
    constexpr int noPet = 0;
    require(boss.started() && report.verify() == signatureOf(report, player) &&
                isSameFight(player, valley, report.join_cards(), noPet, report.play_second(),
                            server.now()),
            4551);
    boss.set_started(0);
    boss.set_exploit(boss.exploit() + std::clamp(report.exploit(), 0, mostExploit));
    reply.set_id(report.id());
}

} // namespace

void answerWorldBoss(Server& server)
{
    const auto& rules = server.rules;

    // Today's comes first, then those of the next days.
    server.on(api::WorldBossList,
              [&](Player& player, const pb::CommonRequest&, pb::WorldBossListResponse& reply) {
                  const int all = static_cast<int>(rules.worldBosses.size());
                  const int today = bossOfTheDay(rules, server.now());
                  for (int day = 0; day < all; ++day) {
                      auto& boss = *reply.add_boss_list();
                      boss = describe(rules, player, (today - 1 + day) % all + 1, server.now());
                      if (day == 0) continue;
                      boss.set_open_countdown((day * 24 + openHours[0]) * secondsAnHour -
                                              secondsOfDay(server.now()));
                      boss.clear_close_countdown();
                  }
              });

    server.on(api::WorldBossRankList, [&](Player& player, const pb::ExploitRankListRequest&,
                                          pb::ExploitRankListResponse& reply) {
        reply.set_exploit(exploitOf(player, lastEvent(server.now())));
        reply.set_accept_reward_status(player.boss().rewarded() || !reply.exploit());
        for (const auto* other : ranking(server, player)) {
            if (reply.player_list_size() == shownPlayers) break;
            auto& line = *reply.add_player_list();
            line.set_player_id(other->info().player_id());
            line.set_nickname(other->info().nickname());
            line.set_rank(reply.player_list_size());
            line.set_exploit(other->boss().exploit());
            *line.mutable_maincard() = other->info().maincard();
        }
    });

    server.on(api::WorldBossStartFight,
              [&](Player& player, const pb::WorldBossStartFightRequest& request,
                  pb::WorldBossStartFightResponse& reply) {
                  require(request.id() == bossOfTheDay(rules, server.now()) &&
                              secondsToOpen(server.now()) == 0,
                          4525);
                  beginFight(player, valley, request.join_cards(), 0, server.now());
                  const auto event = lastEvent(server.now());
                  if (player.boss().event() != event) player.clear_boss();
                  player.mutable_boss()->set_event(event);
                  player.mutable_boss()->set_started(server.now());
                  const auto boss = describe(rules, player, request.id(), server.now());
                  reply.set_id(request.id());
                  *reply.mutable_join_cards() = request.join_cards();
                  auto& wave = *reply.add_rewards();
                  wave.set_card_id(boss.boss_id());
                  wave.set_count(1);
                  reply.mutable_bossitem()->set_boss_name(boss.boss_name());
                  *reply.mutable_world_boss() = boss;
                  reply.set_exploit(player.boss().exploit());
                  reply.set_timestamp(static_cast<int>(server.now()));
                  countTask(rules, player, task::faceWorldBoss, request.id(), 1);
              });

    server.on(api::WorldBossEndFight, [&](Player& player,
                                          const pb::WorldBossEndFightRequest& report,
                                          pb::WorldBossEndFightResponse& reply) {
        answerOnce(player, report, reply, [&] { endHunt(server, player, report, reply); });
    });
}

std::vector<define::Reward> takeWorldBossReward(const Server& server, Player& player)
{
    require(exploitOf(player, lastEvent(server.now())) > 0, 9600);
    require(!player.boss().rewarded(), 9601);
    player.mutable_boss()->set_rewarded(true);
    const auto all = ranking(server, player);
    const int rank = static_cast<int>(std::ranges::find(all, &player) - all.begin()) + 1;
    const auto* row = server.rules.rankRewards.find(define::RankReward::worldBossKey(rank));
    return row ? row->reward_list : std::vector<define::Reward>();
}

} // namespace server
