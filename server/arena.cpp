/*
 * Runs a ladder of 100 places for each server_id, where a place that no player holds is filled by
 * an opponent generated from its rank. A duel takes two requests: start checks the tries, the wait
 * and the chosen opponent and records the duel in the player, then end checks the client's report
 * against that record and settles wins, score, wait and places. The rank is stored only in each
 * player's arena data, so finding the holder of a place means searching the players. Score earned
 * in duels can be exchanged for goods.
 */
#include "server/arena.hpp"

#include "rules/Api.hpp"
#include "rules/Arena.hpp"
#include "rules/Limits.hpp"
#include "rules/Tasks.hpp"
#include "server/Belongings.hpp"
#include "server/Contest.hpp"
#include "server/Features.hpp"
#include "server/Secrets.hpp"
#include "server/Server.hpp"
#include "server/Time.hpp"
#include "server/fights.hpp"
#include "server/heroes.hpp"
#include "server/house.hpp"
#include "server/quest.hpp"

#include <fmt/format.h>
#include <fmt/ranges.h>

#include <algorithm>
#include <set>

namespace server {

namespace {

constexpr int places = 100; // on the ladder; whoever is new stands below it
constexpr int firstResetCash = 10;
constexpr int scoreForWin = 5;
constexpr int scoreForLoss = 1;
constexpr int shownRanks = 20;

// Searches all players, as there is no index by rank. Null means that one of the house stands
// there, so callers must handle it.
const Player* playerAt(const Server& server, int server_id, int rank)
{
    for (const auto& [id, player] : server.players.all())
        if (player.server_id() == server_id && player.arena().rank() == rank) return &player;
    return nullptr;
}

// With the company that he leads, to attack as well as to defend.
pb::ArenaPlayerPB describe(const Definitions& rules, const Player& player)
{
    const auto& lineUp = contestLineUp(player);
    pb::ArenaPlayerPB view;
    view.set_player_id(player.info().player_id());
    view.set_nickname(player.info().nickname());
    view.set_vip(player.info().vip());
    view.set_level(player.info().level());
    for (auto& hero : companyOf(player, lineUp)) *view.add_join_cards() = std::move(hero);
    // If the pet of the line-up isn't in the list, join_pet stays unset and its id reads as 0.
    for (const auto& pet : player.info().petlist())
        if (pet.pet_id() == lineUp.pet_id()) *view.mutable_join_pet() = pet;
    view.set_rank(player.arena().rank());
    view.set_win_times(player.arena().wins());
    view.set_arena_score(player.arena().score());
    view.set_defense_power(strengthOf(rules, player, lineUp));
    return view;
}

} // namespace

// Whoever has just been let in can beat the last. Further up they are of all levels, and dress
// their mercenaries better than most, since nobody casts their heroes' own skills for them. The
// first ten have what takes others months.
Player houseAt(const Definitions& rules, int rank)
{
    constexpr int levelAtTheDoor = 13;
    constexpr int best = 10;
    // 0 at rank 100, 1 at rank 10 and 1.1 at rank 1. The level thus goes from 13 over 31 at rank
    // 55 to 50 at rank 10, and 53 at the top unless limit::mainLevel is lower.
    const double climbed = 1.0 * (places - rank) / (places - best);
    const int level = std::min(limit::mainLevel, levelAtTheDoor + static_cast<int>(37 * climbed));
    Progress progress = usualAt(level);
    if (rank <= best) {
        // Rank 10 is 1 ahead and gets one more star and 1 more on clothes; rank 1 is 10 ahead and
        // gets 3 stars, up to the limit, and 15 on clothes.
        const int ahead = best + 1 - rank;
        progress.star = std::min(limit::heroStar, progress.star + 1 + ahead / 5);
        progress.clothes += ahead * 3 / 2;
        progress.jewels = true;
    }
    // Copied after the extra for the first ten, so that the wardrobe keeps up with the clothes.
    progress.wardrobe = progress.clothes;
    // Built anew on each call and not entered among the server's players here, so changes to the
    // result last no longer than the caller keeps it.
    Player player = oneOfTheHouse(rules, rank, progress);
    player.mutable_arena()->set_rank(rank);
    player.mutable_arena()->set_wins(places - rank);
    return player;
}

int duelsLeft(const Definitions& rules, const Player& player)
{
    // The VIP level is read at each call, so a change of level counts at once. The floor keeps the
    // number from going negative when more duels were fought than are granted now.
    const int granted = rules.vips.get(player.info().vip()).arena_challenge_time;
    return std::max(0, granted + player.arena().bought() - player.arena().fights());
}

namespace {

pb::ArenaPlayerPB whoIsAt(const Server& server, int server_id, int rank)
{
    const auto* player = playerAt(server, server_id, rank);
    return describe(server.rules, player ? *player : houseAt(server.rules, rank));
}

// Four to choose from: the next one up, and some for the brave. Near the top, where fewer stand
// above, the next ones down make up the number.
std::set<int> opponentsOf(const Player& player)
{
    constexpr std::size_t offered = 4;
    // Rank 0 means off the ladder and is treated as 101, one below the last place.
    const int rank = player.arena().rank() ? player.arena().rank() : places + 1;
    std::set<int> ranks;
    // From 101 the distances 1, 11, 22 and 36 offer 100, 90, 79 and 65. From 2 they all end at 1,
    // which the set keeps once.
    for (const int distance : {1, rank / 10 + 1, rank / 5 + 2, rank / 3 + 3})
        if (rank > 1) ranks.insert(std::max(1, rank - distance));
    // Rank 1 gets 2 to 5, rank 2 gets 1, 3, 4 and 5. Starting below the own rank keeps players
    // from being offered themselves.
    for (int next = rank + 1; ranks.size() < offered; ++next) ranks.insert(next);
    return ranks;
}

int resetCash(const Player& player)
{
    // 10 for the first reset, then 20, 30 and so on; letTimePass clears the count with a new day.
    return firstResetCash * (player.arena().resets() + 1);
}

int secondsToWait(const Player& player, std::int64_t now)
{
    return static_cast<int>(std::max<std::int64_t>(0, player.arena().ready() - now));
}

void start(Server& server, Player& player, const pb::ArenaStartFightRequest& request,
           pb::ArenaStartFightResponse& reply)
{
    require(player.info().level() >= LevelToOpenSystem::arena, 4104);
    require(duelsLeft(server.rules, player) > 0, 4405);
    require(secondsToWait(player, server.now()) == 0, 4406);
    require(request.player_size() == 2, 1001);
    const int rank = request.player(0).rank();
    // Worked out again from the current rank, so a choice from a list that the player's own move
    // has outdated is refused.
    require(opponentsOf(player).contains(rank), 4407);
    const auto opponent = whoIsAt(server, player.server_id(), rank);
    require(opponent.player_id() == request.player(0).player_id(), 4407); // somebody was faster
    auto& arena = *player.mutable_arena();
    // The try is spent at the start, so a duel that is never reported costs one too.
    arena.set_fights(arena.fights() + 1);
    // A rank other than 0 marks an open duel; end refuses a report without it.
    arena.set_opponent(rank);
    arena.set_started(server.now());
    *reply.add_player() = opponent;
    const auto me = describe(server.rules, player);
    // end passes the company and pet of the report to isSameFight, so what is recorded here must
    // be the line-up the client is sent.
    beginFight(player, arena::section, me.join_cards(), me.join_pet().pet_id(), server.now());
    *reply.add_player() = me;
    reply.set_playsecond(server.rules.sections.get(arena::section).playSecond);
    reply.set_timestamp(static_cast<int>(arena.started()));
}

// Rebuilds the hash that the report must carry. The order of the fields and the separators have to
// match the client's exactly: heroes 12 and 40 become 12|40, and a missing pet is an empty field,
// not 0. The start time and the ticket come from the player's record rather than from the report.
// Reads player(0), so the caller must have checked the number of players.
std::string signatureOf(const pb::ArenaEndFightRequest& report, const Player& player)
{
    std::vector<int> heroes;
    for (const auto& hero : report.player(0).join_cards()) heroes.push_back(hero.card_type());
    const int pet = report.player(0).join_pet().pet_id();
    return sha1(fmt::format("{}&{}&{}&{}&{}&{}&{}&{}&{}", player.arena().started(),
                            report.timestamp(), report.play_second(), player.info().player_id(),
                            player.info().user_id(), player.fight().ticket(),
                            fmt::join(heroes, "|"), pet ? std::to_string(pet) : "",
                            report.win_flag()));
}

// Where somebody goes whose place was taken by a newcomer, who has none to give: to the next that
// one of the house holds, or off the ladder.
int nextFreePlace(const Server& server, int server_id, int rank)
{
    // If a newcomer takes 41 while a player holds 42 and the house 43, the loser goes to 43. With
    // no such place down to 100, the result is 0.
    for (int next = rank + 1; next <= places; ++next)
        if (!playerAt(server, server_id, next)) return next;
    return 0;
}

// The winner takes the better of the two places, unless somebody else whom he hasn't fought took it
// meanwhile.
void changePlaces(Server& server, Player& player, int rank, std::int64_t beaten)
{
    auto& arena = *player.mutable_arena();
    // Beating somebody further down moves nobody. Rank 0 passes, since any place is better than
    // none.
    if (arena.rank() && arena.rank() <= rank) return;
    // Without a holder the place belongs to the house, and the winner simply takes it.
    if (const auto* holder = playerAt(server, player.server_id(), rank)) {
        if (holder->info().player_id() != beaten) return;
        auto& loser = server.players.edit(beaten);
        // Must come before the loser's rank changes, because the reward is read from the current
        // rank.
        sendArenaReward(server.rules, loser, server.now());
        // The winner's rank is still the old one here: when 50 beats 40, the loser gets 50.
        // Setting the winner's rank first would leave both on the same place.
        loser.mutable_arena()->set_rank(
            arena.rank() ? arena.rank() : nextFreePlace(server, player.server_id(), rank));
    }
    arena.set_rank(rank);
}

void end(Server& server, Player& player, const pb::ArenaEndFightRequest& report,
         pb::ArenaEndFightResponse& reply)
{
    auto& arena = *player.mutable_arena();
    const int rank = arena.opponent();
    require(rank && report.player_size() == 2, 4412);
    require(report.verify() == signatureOf(report, player), 4413);
    // In the report the player comes first and the rival second; in the request that starts a
    // duel, player 0 is the opponent.
    const auto& me = report.player(0);
    require(isSameFight(player, arena::section, me.join_cards(), me.join_pet().pet_id(),
                        report.play_second(), server.now()),
            4413);
    countTask(server.rules, player, task::duel, 0, 1);
    // Closes the duel, so that another report for it fails the check of the opponent above.
    arena.set_opponent(0);
    arena.set_ready(endOfFight(player, report.play_second(), server.now()) +
                    arena::secondsBetweenFights);
    arena.set_score(arena.score() + (report.win_flag() ? scoreForWin : scoreForLoss));
    const auto rival = report.player(1).player_id();
    // Kept before changePlaces can alter the rank; the late reward and the rank shown for the
    // house both need the old one.
    const int before = arena.rank();
    if (report.win_flag()) {
        arena.set_wins(arena.wins() + 1);
        changePlaces(server, player, rank, rival);
        // A duel begun at 11:55 that lasted 120 seconds was over before Monday noon, even if it is
        // reported at 12:03. The better place then earns the difference to the old one.
        const std::int64_t monday = lastMondayNoon(server.now());
        if (arena.rank() != before && arena.started() + report.play_second() < monday)
            sendLateArenaReward(server.rules, player, before, server.now());
    } else {
        // wins is a streak: one defeat ends it.
        arena.set_wins(0);
    }
    *reply.add_player() = describe(server.rules, player);
    if (server.players.has(rival)) {
        *reply.add_player() = describe(server.rules, server.players.all().at(rival));
    } else {
        auto& opponent = *reply.add_player();
        opponent = describe(server.rules, houseAt(server.rules, rank));
        // A house opponent has no stored rank, so the exchange is only shown, with the winner's
        // old place, or 0 for a newcomer.
        if (arena.rank() != before) opponent.set_rank(before);
    }
    reply.set_arena_score(arena.score());
    reply.set_remain_times(duelsLeft(server.rules, player));
    reply.set_buffer_time(secondsToWait(player, server.now()));
}

void listGoods(const Definitions& rules, pb::ArenaRedeemListResponse& reply)
{
    // Generic, because equipment and items are different message types that share these three
    // setters.
    const auto fill = [](auto& entry, const std::string& id, const auto& goods) {
        entry.set_id(std::atoi(id.c_str()));
        // Only the first reward is shown, though a purchase gives the whole list.
        entry.set_num(goods.reward_list.at(0).num);
        entry.set_score_cost(goods.price);
    };
    for (const auto& [id, goods] : rules.scoreRewards) {
        const auto& reward = goods.reward_list.at(0);
        if (reward.type == pb::DefineRewardItem::EQPT) {
            auto& entry = *reply.add_equip_list();
            entry.set_equip_id(reward.id);
            entry.set_level(1);
            fill(entry, id, goods);
        } else {
            auto& entry = *reply.add_item_list();
            entry.set_item_id(reward.id);
            fill(entry, id, goods);
        }
    }
}

} // namespace

// The handlers capture server by reference, and rules refers to its rules, so the server must live
// as long as they can be called.
void answerArena(Server& server)
{
    const auto& rules = server.rules;

    server.on(api::ArenaPlayerList,
              [&](Player& player, const pb::CommonRequest&, pb::ArenaPlayerListResponse& reply) {
                  const auto me = describe(rules, player);
                  reply.set_rank(me.rank());
                  reply.set_defense_power(me.defense_power());
                  reply.set_win_times(me.win_times());
                  reply.set_arena_score(me.arena_score());
                  reply.set_remain_times(duelsLeft(rules, player));
                  // Left plus fought: 3 left after 2 duels show as 5 in total.
                  reply.set_total_times(reply.remain_times() + player.arena().fights());
                  reply.set_buffer_time(secondsToWait(player, server.now()));
                  reply.set_reset_cash(resetCash(player));
                  // The set is sorted, so the best rank comes first.
                  for (const int rank : opponentsOf(player))
                      *reply.add_player_list() = whoIsAt(server, player.server_id(), rank);
                  *reply.mutable_current_player() = me;
              });

    server.on(api::ArenaRankList,
              [&](Player& player, const pb::CommonRequest&, pb::ArenaRankListResponse& reply) {
                  for (int rank = 1; rank <= shownRanks; ++rank)
                      *reply.add_player_list() = whoIsAt(server, player.server_id(), rank);
              });

    server.on(api::ArenaResetTime, [&](Player& player, const pb::ArenaResetTimeRequest& request,
                                       pb::ArenaResetTimeResponse& reply) {
        // The client sends the price it showed; after a reset or a new day an outdated one is
        // refused instead of charging another sum.
        require(request.reset_cash() == resetCash(player), 1001);
        require(secondsToWait(player, server.now()) > 0, 4411); // nobody pays for nothing
        Belongings(rules, player).payCash(request.reset_cash());
        player.mutable_arena()->set_ready(0);
        player.mutable_arena()->set_resets(player.arena().resets() + 1);
        reply.set_reset_cash(resetCash(player));
    });

    server.on(api::ArenaStartFight,
              [&](Player& player, const pb::ArenaStartFightRequest& request,
                  pb::ArenaStartFightResponse& reply) { start(server, player, request, reply); });
    server.on(api::ArenaEndFight, [&](Player& player, const pb::ArenaEndFightRequest& request,
                                      pb::ArenaEndFightResponse& reply) {
        // end can't run twice for one duel, since it clears the opponent, so a repeated report has
        // to be dealt with around it.
        answerOnce(player, request, reply, [&] { end(server, player, request, reply); });
    });

    server.on(api::ArenaScoreItemList,
              [&](Player&, const pb::CommonRequest&, pb::ArenaRedeemListResponse& reply) {
                  listGoods(rules, reply);
              });
    server.on(api::ArenaBuyScoreItem, [&](Player& player, const pb::ScoreRedeemRequest& request,
                                          pb::ScoreRedeemResponse& reply) {
        const auto& goods = rules.scoreRewards.get(request.id());
        const int price = goods.price;
        auto& arena = *player.mutable_arena();
        // One piece at a time, at the price the client was shown.
        require(request.num() == 1 && request.score_cost() == price, 4451);
        require(arena.score() >= price, 4452);
        arena.set_score(arena.score() - price);
        Belongings(rules, player).give(goods.reward_list, reply.mutable_reward_list());
        reply.set_score_cost(price);
    });
}

} // namespace server
