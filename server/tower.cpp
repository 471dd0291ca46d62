/*
 * Runs a weekly ladder on which players attack opponents for points and honour. A draw of
 * opponents is stored in the player's tower record with the stakes of each. Starting a fight picks
 * one of them and counts a challenge, and ending it checks the report, then books points, honour
 * and history. Places aren't stored: a ladder is worked out from the scores whenever one is
 * needed, with players of the house ranked among the real ones. answerTower ties these steps to
 * the server's calls, and takeTowerReward pays for the place held in the last week.
 */
#include "server/tower.hpp"

#include "rules/Api.hpp"
#include "rules/Tower.hpp"
#include "server/Belongings.hpp"
#include "server/Contest.hpp"
#include "server/Features.hpp"
#include "server/Secrets.hpp"
#include "server/Time.hpp"
#include "server/arena.hpp"
#include "server/heroes.hpp"

#include <fmt/format.h>
#include <fmt/ranges.h>

#include <algorithm>
#include <array>
#include <cmath>

namespace server {

namespace {

using Rival = pb::HeavenRushTowerPlayerPB;
using Report = pb::HeavenRushTowerEndFightRequest;

// --- The ladder

// The players of the house make their points day after day, as people do. In a whole week each
// makes some more than the next one.
int scoreOfHouse(int number, double share)
{
    // For a full week the last of the house gets 3 points, the one before him 6, and number 1 gets
    // 3 times playersOfTheHouse. Halfway through the week the last has 1.5, which is cut to 1.
    constexpr int ahead = 3;
    return static_cast<int>(ahead * (playersOfTheHouse + 1 - number) * share);
}

// A snapshot: the steps are ranked once, in the constructor, so a ladder built before a score
// changes still shows the old places. It refers to the server and its players and must not outlive
// them.
class Ladder
{
public:
    Ladder(const Server& server, const Player& player, std::int64_t week) : server_(server)
    {
        const Period now = weekOf(server.now());
        const double passed = static_cast<double>(server.now() - now.running);
        // In the running week the house has only the share of its points that fits the time
        // passed. For another week, such as the last one when rewards are due, the share is 1 and
        // its scores are final.
        const double share = week == now.running ? passed / tower::secondsAWeek : 1;
        steps_ = ranking(
            server, player,
            [week](const Player& one) { return scoreIn(one.tower().season(), week); },
            [share](int number) { return scoreOfHouse(number, share); });
    }

    const std::vector<Ranked>& steps() const { return steps_; }

    // Players without a score stand below all others.
    int placeOf(const Player* player, int house = 0) const
    {
        // The address tells real players apart, so pass the very object that was ranked, not a
        // copy. The house has no address, only nullptr and its number. If nobody matches, the
        // result is one more than the number of steps: with 30 steps, place 31.
        const auto step = std::ranges::find_if(
            steps_, [&](const Ranked& one) { return one.player == player && one.house == house; });
        return static_cast<int>(step - steps_.begin()) + 1;
    }

    // Somebody as others see him.
    Rival describe(const Player* player, int house) const
    {
        const Player one = playerOf(server_.rules, {0, player, house});
        auto view = rivalOf<Rival>(one);
        const int place = placeOf(player, house);
        view.set_rank(place);
        // A place past the last step has no entry to read, so the score is 0. This test must come
        // before the index.
        view.set_score(
            place > std::ssize(steps_) ? 0 : steps_[static_cast<std::size_t>(place - 1)].score);
        view.set_consecutive_win_times(one.tower().streak());
        view.set_total_win_times(one.tower().wins());
        view.set_total_lose_times(one.tower().losses());
        return view;
    }
    // Looks a real player up by his id, so callers deal with foes who fail isThere first: match
    // draws anew, and the history skips them.
    Rival describe(const TowerFoe& foe) const
    {
        return describe(foe.house() ? nullptr : &server_.players.all().at(foe.player_id()),
                        foe.house());
    }

private:
    const Server& server_;
    std::vector<Ranked> steps_;
};

// A player whose record was damaged is missing.
bool isThere(const Server& server, const TowerFoe& foe)
{
    return foe.house() || server.players.has(foe.player_id());
}

Ladder ladderNow(const Server& server, const Player& player)
{
    return {server, player, weekOf(server.now()).running};
}

} // namespace

// --- What a player may do today

int challengesLeft(const Player& player)
{
    // Each refill adds another tower::challenges to bought, while fights keeps counting up. The
    // floor of 0 keeps a negative number from the player.
    return std::max(0, tower::challenges + player.tower().bought() - player.tower().fights());
}

namespace {

pb::HeavenRushTowerDataPB countersOf(const Definitions& rules, const Player& player)
{
    const int refills = rules.vips.get(player.info().vip()).heaven_rush_tower_reset_challenge_time;
    pb::HeavenRushTowerDataPB data;
    // The larger of the two, so that the number left can never be shown above its maximum.
    data.set_max_challenge_times(std::max(tower::challenges, challengesLeft(player)));
    data.set_remain_challenge_times(challengesLeft(player));
    data.set_max_reset_times(refills);
    // Stays at 0 if the player's VIP row grants fewer refills than he has already used.
    data.set_remain_reset_times(std::max(0, refills - player.tower().refills()));
    return data;
}

// The player's own record, with what is only his business.
Rival describeSelf(const Server& server, const Player& player, const Ladder& ladder)
{
    // House number 0 marks a real player. The ladder has to be one that was built with this same
    // player object.
    Rival self = ladder.describe(&player, 0);
    self.set_honor(player.tower().honour());
    *self.mutable_data() = countersOf(server.rules, player);
    return self;
}

void requireEntry(const Definitions& rules, const Player& player)
{
    require(player.info().level() >= rules.sections.get(tower::section).lvRequire, 4104);
}

// --- The opponents

// The higher somebody stands, the more it is worth to beat him and the less it costs to lose.
void appraise(TowerFoe& foe, int place)
{
    // Place 1 gives a height of 1, and each place below takes off an equal part, down to 0 at
    // playersOfTheHouse + 1. Lower places are clamped to 0. The 1.0 matters, since a division of
    // integers would drop the fraction.
    const double height = std::clamp(1 - (place - 1.0) / playersOfTheHouse, 0.0, 1.0);
    const auto between = [height](int lowest, int highest) {
        return static_cast<int>(std::lround(std::lerp(lowest, highest, height)));
    };
    // The top place is worth 20 points, costs 5 and brings 40 honour. At half height it is 15, 10
    // and 30, and at the bottom 10, 15 and 20. The loss runs from 15 down to 5, hence the reversed
    // order.
    foe.set_win(between(10, 20));
    foe.set_loss(between(15, 5));
    foe.set_honour(between(20, 40));
}

// The foe is already appraised, so a draw can copy it into the offers as it stands. The strength
// serves only for choosing.
struct Candidate
{
    TowerFoe foe;
    double strength;
};

// Gathers everyone who could be offered: the other players of the same server who have reached the
// section's level, and the whole house. Each is valued by his place on the ladder at this moment,
// and those stakes stay with the offer even if he climbs or falls later.
std::vector<Candidate> candidatesFor(const Server& server, const Player& player)
{
    const auto& rules = server.rules;
    const Ladder ladder = ladderNow(server, player);
    std::vector<Candidate> all;
    const auto add = [&](const Player* one, int house) {
        const Player who = playerOf(rules, {0, one, house});
        Candidate& candidate = all.emplace_back();
        candidate.strength = strengthOf(rules, who, contestLineUp(who));
        candidate.foe.set_player_id(who.info().player_id());
        candidate.foe.set_house(house);
        appraise(candidate.foe, ladder.placeOf(one, house));
    };
    const int level = rules.sections.get(tower::section).lvRequire;
    for (const auto& [id, one] : server.players.all())
        if (&one != &player && one.server_id() == player.server_id() && one.info().level() >= level)
            add(&one, 0);
    for (int number = 1; number <= playersOfTheHouse; ++number) add(nullptr, number);
    return all;
}

// One is like the player, one somewhat stronger, and one clearly: that fight is lost more often
// than not. Whoever attacks casts his skills himself, which is worth more than half of his
// strength. Nobody comes twice in a row.
void drawOpponents(Server& server, Player& player)
{
    constexpr std::array<double, tower::opponents> strengths{1.1, 1.5, 1.9};
    constexpr std::size_t choice = 4; // among so many who fit
    auto candidates = candidatesFor(server, player);
    auto& tower = *player.mutable_tower();
    // This has to happen before the offers are cleared, as they are the list of those to leave
    // out.
    std::erase_if(candidates, [&](const Candidate& one) {
        return std::ranges::count(tower.offers(), one.foe.player_id(), &TowerFoe::player_id) > 0;
    });
    // A new draw starts unsettled, so it stays until a win, a draw, a payment or a missing player
    // replaces it.
    tower.clear_offers();
    tower.set_settled(false);
    const double own = strengthOf(server.rules, player, contestLineUp(player));
    for (const double times : strengths) {
        // Sorted anew for each target, nearest first. With an own strength of 1000 the targets are
        // 1100, 1500 and 1900; for the first, a candidate of 1000 is 100 away and comes before one
        // of 1300, who is 200 away.
        std::ranges::sort(candidates, {}, [&](const Candidate& one) {
            return std::abs(one.strength - own * times);
        });
        // Picks among the nearest four, so four must still be there at the third pick. As two have
        // been taken by then, at least six are needed after the last offers were left out.
        const auto chosen = candidates.begin() + static_cast<int>(server.random() % choice);
        *tower.add_offers() = chosen->foe;
        // Taken out so that the same opponent can't fill two of the places. The copy above must
        // come first, because erasing invalidates the iterator.
        candidates.erase(chosen);
    }
}

void match(Server& server, Player& player, const pb::HeavenRushTowerGetOpponentListRequest& request,
           pb::HeavenRushTowerGetOpponentListResponse& reply)
{
    requireEntry(server.rules, player);
    const auto& tower = player.tower();
    const int cash = request.spend_cash();
    // The client names the price it showed: nothing, or exactly the fixed one. Any other sum is
    // refused before cash is touched.
    require(cash == 0 || cash == tower::opponentsCash, 1001);
    Belongings(server.rules, player).payCash(cash);
    const bool complete = std::ranges::all_of(
        tower.offers(), [&](const TowerFoe& foe) { return isThere(server, foe); });
    // Paying forces a new draw. Without cash there is one only after a win or a draw, at the first
    // visit, or when someone offered is gone. A loss doesn't settle the offers, so the same
    // opponents come again.
    if (cash || tower.settled() || tower.offers().empty() || !complete)
        drawOpponents(server, player);
    const Ladder ladder = ladderNow(server, player);
    for (const TowerFoe& foe : tower.offers()) {
        if (reply.opponent_list_info_size() >= request.how_many()) break;
        auto& opponent = *reply.add_opponent_list_info();
        opponent = ladder.describe(foe);
        auto& worth = *opponent.mutable_battle_info();
        // The plus in the format writes the sign for gains too: 15 becomes "+15", and a loss
        // stored as 10 becomes "-10".
        worth.set_win_score(fmt::format("{:+}", foe.win()));
        worth.set_lose_score(fmt::format("{:+}", -foe.loss()));
        worth.set_get_honor(std::to_string(foe.honour()));
    }
}

// --- The fight

void start(Server& server, Player& player, const pb::HeavenRushTowerStartFightRequest& request,
           pb::HeavenRushTowerStartFightResponse& reply)
{
    requireEntry(server.rules, player);
    require(request.section_id() == tower::section, 4003);
    require(challengesLeft(player) > 0, 4405);
    // This variable has the name of the namespace, yet tower::section below still works, since a
    // name before :: is never looked up as a variable.
    auto& tower = *player.mutable_tower();
    const auto foe =
        std::ranges::find(tower.offers(), request.defender().player_id(), &TowerFoe::player_id);
    // Only somebody from the stored offers can be attacked, so the stakes come from the server's
    // record and not from the request.
    require(foe != tower.offers().end(), 4407);

    beginContest(player, tower::section, request.attacker(), server.now());
    // Counted at the start, so a fight that is never reported costs a challenge as well. The foe
    // is copied, which keeps his stakes for the end even if the offers are drawn again meanwhile.
    tower.set_fights(tower.fights() + 1);
    *tower.mutable_foe() = *foe;
    reply.set_limit_time(server.rules.sections.get(tower::section).playSecond);
    // The client needs this moment, because the signature of its report begins with it.
    reply.set_timestamp(player.fight().started());
}

// The order of the fields and the separators must match what the client hashes. Start, ids and
// ticket come from the player's record, the rest from the report. Heroes 11 and 12 without a pet
// end the text with "&11|12&", as a missing pet is empty and not 0.
std::string signatureOf(const Report& report, const Player& player)
{
    std::vector<int> heroes;
    for (const auto& hero : report.attacker().join_cards()) heroes.push_back(hero.card_type());
    const int pet = report.attacker().join_pet().pet_id();
    return sha1(fmt::format("{}&{}&{}&{}&{}&{}&{}&{}", player.fight().started(), report.timestamp(),
                            report.play_second(), player.info().player_id(),
                            player.info().user_id(), player.fight().ticket(),
                            fmt::join(heroes, "|"), pet ? std::to_string(pet) : ""));
}

// What a fight has brought, or cost. A loss is told in full, also to whoever has nothing to lose.
int settle(Tower& tower, Report::BattleResultType result)
{
    // A reference into the tower's record, so the foe may be cleared only after this method has
    // returned.
    const TowerFoe& foe = tower.foe();
    if (result == Report::BATTLE_RESULT_TYPE_LOSE) {
        tower.set_losses(tower.losses() + 1);
        tower.set_streak(0);
        return -foe.loss();
    }
    // Reached only after a win or a draw. It lets the next visit draw new opponents for free.
    tower.set_settled(true);
    if (result == Report::BATTLE_RESULT_TYPE_DRAW) {
        tower.set_streak(0);
        return 0;
    }
    tower.set_wins(tower.wins() + 1);
    tower.set_streak(tower.streak() + 1);
    tower.set_honour(tower.honour() + foe.honour());
    return foe.win();
}

// Works in a fixed order: check the report, settle, write the score, keep the fight, clear the
// foe. The ladder for the reply is built last so that it already holds the new score.
void end(Server& server, Player& player, const Report& report,
         pb::HeavenRushTowerEndFightResponse& reply)
{
    auto& tower = *player.mutable_tower();
    require(tower.has_foe(), 4412);
    require(report.verify() == signatureOf(report, player) &&
                isSameFight(player, tower::section, report.attacker().join_cards(),
                            report.attacker().join_pet().pet_id(), report.play_second(),
                            server.now()),
            4413);
    const int score = settle(tower, report.battle_result());
    const Period week = weekOf(server.now());
    // The points go to the week in which the fight ends, even if it began in the one before. The
    // score can't fall below 0: with 8 points, a loss of 15 leaves 0, while the history still
    // shows -15.
    setScore(*tower.mutable_season(), week,
             std::max(0, scoreIn(tower.season(), week.running) + score));

    TowerFight fight;
    *fight.mutable_foe() = tower.foe();
    fight.set_score(score);
    fight.set_time(server.now());
    // Must follow the copy into the fight. With no foe left, another end without a new start fails
    // the first check above.
    tower.clear_foe();
    *tower.add_history() = fight;
    // New fights are added at the back, so the one at the front is the oldest and makes room.
    if (tower.history_size() > tower::shownFights) tower.mutable_history()->DeleteSubrange(0, 1);
    *reply.mutable_player_info() = describeSelf(server, player, ladderNow(server, player));
}

// --- The honour shop

void listGoods(const Definitions& rules, pb::HeavenRushTowerGetHonorShopGoodsListResponse& reply)
{
    for (const auto& [number, goods] : rules.honourGoods) {
        // Only the first reward of an entry is shown, so each entry needs at least one. An
        // exchange hands over the whole list.
        const auto& reward = goods.reward_list.at(0);
        auto& entry = *reply.add_goods_list();
        // Generic, because equipment and items have rows of different types that share these field
        // names.
        const auto fill = [&entry](const auto& row) {
            entry.set_name(row.name);
            entry.set_icon(row.icon);
            entry.set_info(row.description);
        };
        // The table's key is text but has to be a number. The client sends it back as the index
        // when it buys.
        entry.set_index(std::stoi(number));
        entry.set_id(reward.id);
        entry.set_num(reward.num);
        entry.set_price(goods.price);
        if (reward.type == pb::DefineRewardItem::EQPT)
            fill(rules.equips.get(reward.id));
        else
            fill(rules.items.get(reward.id));
    }
}

void exchange(const Definitions& rules, Player& player,
              const pb::HeavenRushTowerExchangeHonorShopGoodsRequest& request,
              pb::HeavenRushTowerExchangeHonorShopGoodsResponse& reply)
{
    const auto* const goods = rules.honourGoods.find(request.index());
    // An unknown index gives a null pointer, so that is tested first. The price must equal the
    // current one, or a client with an old list would pay something other than it showed.
    require(goods && request.price() == goods->price, 1001);
    auto& tower = *player.mutable_tower();
    require(tower.honour() >= goods->price, 9502);
    tower.set_honour(tower.honour() - goods->price);
    Belongings(rules, player).give(goods->reward_list, reply.mutable_reward_list());
    reply.set_price(goods->price);
}

// --- The reward of the last week

std::string rewardKey(const Server& server, const Player& player)
{
    // Ranks by the scores of the last week, with the house at its full points. Whoever had no
    // score gets the place below all steps. The rank list and the payout both use this key, so
    // they agree on the reward.
    const std::int64_t last = weekOf(server.now()).last;
    return define::RankReward::towerKey(Ladder(server, player, last).placeOf(&player));
}

} // namespace

std::vector<define::Reward> takeTowerReward(const Server& server, Player& player)
{
    return takeReward(server.rules, *player.mutable_tower()->mutable_season(), weekOf(server.now()),
                      rewardKey(server, player));
}

// The handlers keep references to the server and its rules, so the server must live as long as
// they can be called.
void answerTower(Server& server)
{
    const auto& rules = server.rules;

    server.on(api::HeavenRushTowerRankList,
              [&](Player& player, const pb::HeavenRushTowerRankListRequest& request,
                  pb::HeavenRushTowerRankListResponse& reply) {
                  requireEntry(rules, player);
                  const Period week = weekOf(server.now());
                  const Ladder ladder = ladderNow(server, player);
                  *reply.mutable_player_info() = describeSelf(server, player, ladder);
                  // The smallest of the three limits wins, so the index below stays within the
                  // steps. If the asked range starts behind it, the list is simply empty.
                  const int last = std::min({request.to_rank(), tower::shownPlaces,
                                             static_cast<int>(ladder.steps().size())});
                  for (int place = std::max(1, request.from_rank()); place <= last; ++place) {
                      const Ranked& step = ladder.steps()[static_cast<std::size_t>(place - 1)];
                      *reply.add_player_rank_info() = ladder.describe(step.player, step.house);
                  }
                  constexpr int eightDays = 8 * 24 * 60 * 60; // some weeks are an hour longer
                  // Seven days of 24 hours after Monday noon can be Monday at 11, when clocks were
                  // set back, and that would find the running week's start again. Eight days land
                  // safely behind the next turn.
                  reply.set_countdown(lastMondayNoon(week.running + eightDays) - server.now());
                  reply.set_can_get_reward(
                      hasReward(rules, player.tower().season(), week, rewardKey(server, player)));
                  reply.set_can_play(true); // without challenges left, too: there are more to buy
              });

    server.on(api::HeavenRushTowerBattleHistory,
              [&](Player& player, const pb::HeavenRushTowerGetOpponentListRequest& request,
                  pb::HeavenRushTowerGetOpponentListResponse& reply) {
                  const Ladder ladder = ladderNow(server, player);
                  const auto& fights = player.tower().history();
                  // Backwards, so the newest fight comes first. Skipped foes don't use up the
                  // number asked for. Rank and record are those of today, only the points are
                  // those of the fight.
                  for (auto fight = fights.rbegin(); fight != fights.rend(); ++fight) {
                      if (reply.opponent_list_info_size() >= request.how_many()) break;
                      if (!isThere(server, fight->foe())) continue;
                      auto& opponent = *reply.add_opponent_list_info();
                      opponent = ladder.describe(fight->foe());
                      opponent.mutable_battle_info()->set_get_score(std::to_string(fight->score()));
                  }
              });

    server.on(api::HeavenRushTowerMatch,
              [&](Player& player, const pb::HeavenRushTowerGetOpponentListRequest& request,
                  pb::HeavenRushTowerGetOpponentListResponse& reply) {
                  match(server, player, request, reply);
              });
    server.on(api::HeavenRushTowerStartFight,
              [&](Player& player, const pb::HeavenRushTowerStartFightRequest& request,
                  pb::HeavenRushTowerStartFightResponse& reply) {
                  start(server, player, request, reply);
              });
    server.on(api::HeavenRushTowerEndFight, [&](Player& player, const Report& report,
                                                pb::HeavenRushTowerEndFightResponse& reply) {
        answerOnce(player, report, reply, [&] { end(server, player, report, reply); });
    });

    server.on(api::HeavenRushTowerQuickPurchase,
              [&](Player& player, const pb::HeavenRushTowerQuickPurchaseRequest& request,
                  pb::HeavenRushTowerQuickPurchaseResponse& reply) {
                  auto& tower = *player.mutable_tower();
                  require(request.cash() == tower::challengesCash, 1001);
                  require(challengesLeft(player) == 0, 1001); // or they would be lost
                  // All checks come before the payment, so a refused purchase takes no cash.
                  require(countersOf(rules, player).remain_reset_times() > 0, 9500);
                  Belongings(rules, player).payCash(request.cash());
                  // Raises the allowance instead of resetting the fights: with the first allowance
                  // used up, twice the challenges less the fights leaves one full set.
                  tower.set_bought(tower.bought() + tower::challenges);
                  tower.set_refills(tower.refills() + 1);
                  *reply.mutable_data() = countersOf(rules, player);
              });

    server.on(
        api::HeavenRushTowerGetHonorShopGoodsList,
        [&](Player&, const pb::CommonRequest&,
            pb::HeavenRushTowerGetHonorShopGoodsListResponse& reply) { listGoods(rules, reply); });
    server.on(api::HeavenRushTowerExchangeHonorShopGoods,
              [&](Player& player, const pb::HeavenRushTowerExchangeHonorShopGoodsRequest& request,
                  pb::HeavenRushTowerExchangeHonorShopGoodsResponse& reply) {
                  exchange(rules, player, request, reply);
              });
}

} // namespace server
