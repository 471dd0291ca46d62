#include "server/worldboss.hpp"

#include "rules/Api.hpp"
#include "rules/Limits.hpp"
#include "rules/Tasks.hpp"
#include "rules/WorldBoss.hpp"
#include "server/Belongings.hpp"
#include "server/Features.hpp"
#include "server/Ranking.hpp"
#include "server/Secrets.hpp"
#include "server/Time.hpp"
#include "server/arena.hpp"
#include "server/fights.hpp"
#include "server/mail.hpp"
#include "server/quest.hpp"

#include <fmt/format.h>
#include <fmt/ranges.h>

#include <algorithm>

namespace server {

namespace {

// The bosses take turns, one a day, and are at home for half an hour at noon and in the evening.
constexpr int openHours[] = {12, 20};
constexpr int anHour = 60 * 60; // in seconds
constexpr int secondsAtHome = anHour / 2;
// That one fight can earn: he and 49 doubles.
constexpr int mostExploit = worldboss::exploitForBoss + 49 * worldboss::exploitForDouble;
constexpr int exploitOfTheHouse[] = {150, 100, 50}; // by the end of an event

// When the boss comes home next. An event that goes on has begun in the past.
std::int64_t nextEvent(std::int64_t now)
{
    for (const int hour : openHours)
        if (const auto event = momentOf(now, 0, hour); now < event + secondsAtHome) return event;
    return momentOf(now, 1, openHours[0]);
}

int secondsToOpen(std::int64_t now)
{
    return static_cast<int>(std::max<std::int64_t>(0, nextEvent(now) - now));
}

// When the boss came home last. What was earned in an earlier event counts no more.
std::int64_t lastEvent(std::int64_t now)
{
    std::int64_t last = momentOf(now, -1, openHours[1]);
    for (const int hour : openHours)
        if (const auto event = momentOf(now, 0, hour); event <= now) last = event;
    return last;
}

int exploitOf(const Player& player, std::int64_t event)
{
    return player.boss().event() == event ? player.boss().exploit() : 0;
}

// The boss who is there, or else the next one to come.
int nextBoss(const Definitions& rules, std::int64_t now)
{
    const auto all = static_cast<std::int64_t>(rules.worldBosses.size());
    return static_cast<int>(dayNumber(nextEvent(now)) % all) + 1;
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
        boss.set_close_countdown(static_cast<int>(nextEvent(now) + secondsAtHome - now));
    return boss;
}

pb::PlayerExploitPB describe(const Player& player, int exploit)
{
    pb::PlayerExploitPB line;
    line.set_player_id(player.info().player_id());
    line.set_nickname(player.info().nickname());
    line.set_level(player.info().level());
    line.set_exploit(exploit);
    *line.mutable_maincard() = player.info().maincard();
    return line;
}

// The best of the last event first. Some of the house always hunt along, others each time, so that
// even on an empty server a place must be earned.
std::vector<pb::PlayerExploitPB> huntersRanked(const Server& server, const Player& player)
{
    const auto event = lastEvent(server.now());
    std::vector<pb::PlayerExploitPB> lines;
    const auto score = [event](const Player& one) { return exploitOf(one, event); };
    for (const auto* other : rankingBy(score, server, player))
        lines.push_back(describe(*other, score(*other)));

    const auto hunted = std::min<std::int64_t>(server.now() - event, secondsAtHome);
    int place = static_cast<int>(event / anHour % 10); // on the arena's ladder
    for (const int best : exploitOfTheHouse) {
        const auto exploit = static_cast<int>(best * hunted / secondsAtHome);
        if (exploit) lines.push_back(describe(houseAt(server.rules, ++place), exploit));
        place += 9;
    }
    std::ranges::stable_sort(lines, std::ranges::greater(), &pb::PlayerExploitPB::exploit);
    for (std::size_t i = 0; i < lines.size(); ++i) lines[i].set_rank(static_cast<int>(i) + 1);
    return lines;
}

// What the player has earned and not yet taken. While the boss is at home, nobody's place is sure.
const define::RankReward* rewardOf(const Server& server, const Player& player)
{
    if (secondsToOpen(server.now()) == 0) return nullptr;
    for (const auto& line : huntersRanked(server, player))
        if (line.rank() <= worldboss::rankedPlayers &&
            line.player_id() == player.info().player_id())
            return server.rules.rankRewards.find(define::RankReward::worldBossKey(line.rank()));
    return nullptr;
}

std::string signatureOf(const pb::WorldBossEndFightRequest& report, const Player& player)
{
    std::vector<int> heroes, monsters;
    for (const auto& hero : report.join_cards()) heroes.push_back(hero.card_type());
    for (const auto& wave : report.rewards()) monsters.push_back(wave.card_id());
    return sha1(fmt::format("{}&{}&{}&{}&{}&{}&{}&{}", player.boss().started(), report.timestamp(),
                            report.play_second(), player.info().player_id(),
                            player.info().user_id(), player.fight().ticket(),
                            fmt::join(heroes, "|"), fmt::join(monsters, "|")));
}

// Whoever fells the true boss gets a present.
void thank(Player& player, std::int64_t now)
{
    constexpr int basket = 60001;
    auto mail = letter("呼噜谷的谢礼",
                       "真的那位让你找着了，全城安静了好一会儿。街坊们拎来一篮东西，收好。");
    enclose(mail, pb::DefineRewardItem::PROP, basket, 1);
    sendMail(player, std::move(mail), now);
}

void endHunt(const Server& server, Player& player, const pb::WorldBossEndFightRequest& report,
             pb::WorldBossEndFightResponse& reply)
{
    auto& boss = *player.mutable_boss();
    constexpr int noPet = 0;
    require(boss.started() && report.verify() == signatureOf(report, player) &&
                isSameFight(player, worldboss::section, report.join_cards(), noPet,
                            report.play_second(), server.now()),
            4551);
    // What was done while he was at home counts until he comes again, however late it is told. Who
    // has taken his prize by then keeps it.
    if (boss.started() + report.play_second() <= boss.event() + secondsAtHome)
        boss.set_exploit(boss.exploit() + std::clamp(report.exploit(), 0, mostExploit));
    boss.set_started(0);
    if (report.exploit() >= worldboss::exploitForBoss) thank(player, server.now());
    reply.set_id(report.id());
}

} // namespace

void answerWorldBoss(Server& server)
{
    const auto& rules = server.rules;

    // The next comes first, then those of the days after.
    server.on(api::WorldBossList, [&](Player& player, const pb::CommonRequest&,
                                      pb::WorldBossListResponse& reply) {
        const auto now = server.now();
        const int all = static_cast<int>(rules.worldBosses.size());
        const int next = nextBoss(rules, now);
        const auto event = nextEvent(now);
        for (int day = 0; day < all; ++day) {
            auto& boss = *reply.add_boss_list();
            boss = describe(rules, player, (next - 1 + day) % all + 1, now);
            if (day == 0) continue;
            boss.set_open_countdown(static_cast<int>(momentOf(event, day, openHours[0]) - now));
            boss.clear_close_countdown();
        }
    });

    server.on(api::WorldBossRankList, [&](Player& player, const pb::ExploitRankListRequest&,
                                          pb::ExploitRankListResponse& reply) {
        reply.set_exploit(exploitOf(player, lastEvent(server.now())));
        reply.set_accept_reward_status(player.boss().rewarded() || !rewardOf(server, player));
        for (auto& line : huntersRanked(server, player))
            if (line.rank() <= worldboss::rankedPlayers) *reply.add_player_list() = std::move(line);
    });

    server.on(api::WorldBossStartFight, [&](Player& player,
                                            const pb::WorldBossStartFightRequest& request,
                                            pb::WorldBossStartFightResponse& reply) {
        require(player.info().level() >= LevelToOpenSystem::world_boss, 4104);
        require(request.id() == nextBoss(rules, server.now()) && secondsToOpen(server.now()) == 0,
                4525);
        beginFight(player, worldboss::section, request.join_cards(), 0, server.now());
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
    const auto* reward = rewardOf(server, player);
    require(reward, 9600);
    require(!player.boss().rewarded(), 9601);
    player.mutable_boss()->set_rewarded(true);
    return reward->reward_list;
}

} // namespace server
