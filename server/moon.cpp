/*
 * Runs the endless nights of the moon palace, from start to report, with bought tries, revivals,
 * rewards and a weekly ranking. The state is in the player's moon: started is set while a night is
 * open and 0 otherwise, waves and rewarded_waves belong to the day, and week_waves counts only
 * together with week. Starting a night uses up a try, and endNight checks the report, raises the
 * best results and closes the night. closeDay sends what wasn't collected and clears the day's
 * waves. When the day changes during an open night, closing waits until that night is reported,
 * called off or replaced by the next one.
 */
#include "server/moon.hpp"

#include "rules/Api.hpp"
#include "rules/Goods.hpp"
#include "rules/Moon.hpp"
#include "rules/Tasks.hpp"
#include "rules/definitions/StagePlan.hpp"
#include "server/Belongings.hpp"
#include "server/Features.hpp"
#include "server/Ranking.hpp"
#include "server/Secrets.hpp"
#include "server/Time.hpp"
#include "server/fights.hpp"
#include "server/mail.hpp"
#include "server/pet.hpp"
#include "server/quest.hpp"

#include <fmt/format.h>
#include <fmt/ranges.h>

#include <algorithm>

namespace server {

namespace {

// The moon palace's endless nights: as many waves as one can stand, and a ranking by them.
constexpr int nightsADay = 1;
constexpr int shownNights = 10;
constexpr int coinsPerWave = 500;
constexpr int stonesForTenWaves = 6;

// The best night of this week, which is what the ranking goes by.
int weekWaves(const Player& player, std::int64_t now)
{
    // Nobody has to reset the waves when a new week begins: a number stored under another week
    // simply counts as 0.
    return player.moon().week() == startOfWeek(now) ? player.moon().week_waves() : 0;
}

std::vector<const Player*> ranking(const Server& server, const Player& player)
{
    // The time is taken once, so that all players are measured against the same week even if it
    // turns meanwhile.
    const auto score = [now = server.now()](const Player& one) { return weekWaves(one, now); };
    return rankingBy(score, server, player);
}

int rankOf(const Server& server, const Player& player)
{
    const auto all = ranking(server, player);
    // Found by address, so the ranking must point at the stored players and not at copies. Places
    // start at 1, and 0 means that the player isn't ranked.
    const auto place = std::ranges::find(all, &player);
    return place == all.end() ? 0 : static_cast<int>(place - all.begin()) + 1;
}

bool canReward(const Moon& moon)
{
    // A comparison instead of a flag, so that a better night on the same day makes a reward
    // possible again.
    return moon.waves() > moon.rewarded_waves();
}

int nightsLeft(const Moon& moon)
{
    // With one night bought and one begun, 1 + 1 - 1 leaves one more.
    return std::max(0, nightsADay + moon.bought() - moon.fights());
}

pb::HeavenEndlessItemPB describeNight(const Server& server, const Player& player)
{
    const auto& moon = player.moon();
    pb::HeavenEndlessItemPB item;
    item.set_challenge_times(nightsLeft(moon));
    item.set_payed(moon.bought());
    item.set_current_waves(moon.waves());
    item.set_best_waves(moon.best_waves());
    // Without a rank the field stays unset instead of showing a place 0.
    if (const int rank = rankOf(server, player)) item.set_current_rank(rank);
    if (moon.best_rank()) item.set_best_rank(moon.best_rank());
    item.set_can_reward(canReward(moon));
    return item;
}

// What a day's waves have earned, line by line. A better night later on earns the difference.
template <class Give>
void reward(const Moon& moon, Give give)
{
    // Tens are counted on the totals and then subtracted, so that waves from two nights can fill a
    // ten together. From 8 rewarded waves to 23 there are 15 * 500 = 7500 coins and 2 - 0 = 2
    // tens, which give 12 stones; the 15 new waves taken alone would give one ten.
    const int waves = moon.waves(), before = moon.rewarded_waves();
    give(pb::DefineRewardItem::COIN, 0, (waves - before) * coinsPerWave);
    if (const int tens = waves / 10 - before / 10)
        give(pb::DefineRewardItem::PROP, item::strengtheningStone, tens * stonesForTenWaves);
}

// A reward that was forgotten comes by mail, and the waves are counted anew.
void closeDay(Player& player, std::int64_t now)
{
    auto& moon = *player.mutable_moon();
    // This has to come before the counters are cleared, as reward works out the amount from them.
    if (canReward(moon)) {
        auto mail = letter("月宫的灯还亮着", "昨晚的奖励你忘在桌上了，我们给你送来。");
        reward(moon, [&](int type, int id, int num) { enclose(mail, type, id, num); });
        sendMail(player, mail, now);
    }
    // Both go together. Were rewarded_waves left at 20, the first 20 waves of the next day would
    // earn nothing. The best results and the week's waves stay.
    moon.clear_waves();
    moon.clear_rewarded_waves();
}

int wavesOfANight(const Definitions& rules)
{
    // The stage plan lists its waves, and their number is the most that a report may claim.
    const auto& section = rules.sections.get(moon::section);
    return static_cast<int>(define::Waves::parse(section.enemySetting).size());
}

std::string signatureOf(const pb::HeavenEndlessEndFightRequest& report, const Player& player)
{
    std::vector<int> heroes;
    for (const auto& hero : report.join_cards()) heroes.push_back(hero.card_type());
    const auto pet = report.has_join_pet() ? std::to_string(report.join_pet().pet_id()) : "";
    // The order, the separators and the empty text for a missing pet are part of what is hashed,
    // so a change here makes reports signed the old way fail. The start time and the ticket come
    // from the player's own record and tie the report to this very night.
    return sha1(fmt::format("{}&{}&{}&{}&{}&{}&{}&{}&{}&{}", player.moon().started(),
                            report.timestamp(), report.play_second(), player.info().player_id(),
                            player.info().user_id(), player.fight().ticket(),
                            fmt::join(heroes, "|"), pet, report.win_flag(), report.waves()));
}

void endNight(const Server& server, Player& player, const pb::HeavenEndlessEndFightRequest& report,
              pb::HeavenEndlessEndFightResponse& reply)
{
    auto& moon = *player.mutable_moon();
    // Once a night has been closed, started is 0 and another report of it is refused. The
    // signature contains started too, so it has to be checked before that is cleared.
    require(moon.started() && report.verify() == signatureOf(report, player), 4013);
    require(report.waves() <= wavesOfANight(server.rules) &&
                isSameFight(player, moon::section, report.join_cards(), report.join_pet().pet_id(),
                            report.play_second(), server.now()),
            4013);
    // The beginning is remembered because the next line clears it, and it still decides which week
    // and which day the night belongs to.
    const std::int64_t now = server.now(), began = moon.started();
    moon.set_started(0);
    moon.set_waves(std::max(moon.waves(), report.waves()));
    moon.set_best_waves(std::max(moon.best_waves(), moon.waves()));
    // A night that began before the week turned leaves the new week's ranking alone, though it may
    // still raise the best of all time.
    if (began >= startOfWeek(now)) {
        // weekWaves must be asked before the week is set, or a result from an older week would
        // pass for one of this week.
        moon.set_week_waves(std::max(weekWaves(player, now), report.waves()));
        moon.set_week(startOfWeek(now));
    }
    // The night belonged to an earlier day, so that day is closed now, with the night's waves
    // already counted in. The reward goes out by mail, and the reply shows a day without waves.
    if (began < startOfDay(now)) closeDay(player, now);
    // Asked after the week's waves are stored, so that this night counts. A smaller rank is
    // better, and a best rank of 0 means there hasn't been one yet.
    const int rank = rankOf(server, player);
    if (rank && (!moon.best_rank() || rank < moon.best_rank())) moon.set_best_rank(rank);
    // The pet tires but learns nothing, as the experience is 0.
    takeToFight(server.rules, player, report.join_pet(), 0);
    countTask(server.rules, player, task::dream, moon::section, 1);
    *reply.mutable_heavenendlessitem() = describeNight(server, player);
}

} // namespace

void startDayOfMoon(Player& player, std::int64_t now)
{
    auto& moon = *player.mutable_moon();
    renewTries(moon, nightsLeft(moon));
    // A night that isn't over still counts for the day on which it began.
    if (!moon.started()) closeDay(player, now);
}

void callOffNight(Player& player, std::int64_t now)
{
    // Read before it is cleared. This expects an open night: with started at 0 the day would look
    // long past and be closed at once.
    const std::int64_t began = player.moon().started();
    player.mutable_moon()->set_started(0);
    if (began < startOfDay(now)) closeDay(player, now);
}

void answerMoon(Server& server)
{
    const auto& rules = server.rules;

    server.on(api::HeavenEndless, [&](Player& player, const pb::HeavenEndlessRequest&,
                                      pb::HeavenEndlessResponse& reply) {
        reply.set_seconds_left(static_cast<int>(startOfDay(server.now(), 1) - server.now()));
        *reply.mutable_heavenendlessitem() = describeNight(server, player);
        for (const auto* other : ranking(server, player)) {
            if (reply.heavenrankitems_size() == shownNights) break;
            const auto& hero = other->info().maincard().cardinfo();
            auto& line = *reply.add_heavenrankitems();
            // The line has been added already, so the size is its place, beginning with 1. Players
            // with equal waves get different places.
            line.set_rank(reply.heavenrankitems_size());
            line.set_current_waves(weekWaves(*other, server.now()));
            line.set_name(other->info().nickname());
            line.set_type(
                rules.cards.get(define::Card::id(hero.star(), hero.card_type())).role_type);
        }
    });

    server.on(api::HeavenEndlessBuyChallengeTime,
              [&](Player& player, const pb::HeavenEndlessBuyChallengeTimeRequest& request,
                  pb::HeavenEndlessBuyChallengeTimeResponse& reply) {
                  // The request repeats the number and the price, and the purchase is refused if
                  // they differ from the server's, so nobody pays a price that wasn't shown.
                  require(request.num() == 1 && request.cash() == moon::nightCash, 1001);
                  // Anyone may buy one extra night; a second needs a vip level above 0.
                  require(player.moon().bought() == 0 || player.info().vip() > 0, 4011);
                  Belongings(rules, player).payCash(moon::nightCash);
                  player.mutable_moon()->set_bought(player.moon().bought() + 1);
                  *reply.mutable_heavenendlessitem() = describeNight(server, player);
              });

    server.on(api::HeavenEndlessReward, [&](Player& player, const pb::HeavenEndlessRequest&,
                                            pb::HeavenEndlessRewardResponse& reply) {
        // Two errors for two cases: 9600 when there were no waves today, 9601 when they have been
        // rewarded already.
        require(player.moon().waves() > 0, 9600);
        require(canReward(player.moon()), 9601);
        reward(player.moon(), [&](int type, int id, int num) {
            *reply.add_reward_list() = Belongings(rules, player).give(type, id, num);
        });
        // Set only after reward has used the old value; the other way round the difference would
        // be 0.
        player.mutable_moon()->set_rewarded_waves(player.moon().waves());
    });

    server.on(api::HeavenEndlessStartFight,
              [&](Player& player, const pb::HeavenEndlessStartFightRequest& request,
                  pb::HeavenEndlessStartFightResponse& reply) {
                  require(describeNight(server, player).challenge_times() > 0, 4405);
                  // The mood is only checked here. It is lowered in endNight, so a night that is
                  // never reported doesn't tire the pet.
                  requireGoodMood(player, request.join_pet());
                  beginFight(player, moon::section, request.join_cards(),
                             request.join_pet().pet_id(), server.now());
                  auto& moon = *player.mutable_moon();
                  // The last night may never have been reported.
                  if (moon.started() && moon.started() < startOfDay(server.now()))
                      closeDay(player, server.now());
                  // Counted at the start, so a night that is never reported has used up its try as
                  // well.
                  moon.set_fights(moon.fights() + 1);
                  // This overwrites the start of a night left open, which is why an earlier day
                  // has to be closed above.
                  moon.set_started(server.now());
                  // Revivals are counted for one night, so their price starts again with each.
                  moon.set_revivals(0);
                  reply.set_playsecond(rules.sections.get(moon::section).playSecond);
                  reply.set_timestamp(static_cast<int>(server.now()));
              });

    server.on(api::HeavenEndlessEndFight, [&](Player& player,
                                              const pb::HeavenEndlessEndFightRequest& report,
                                              pb::HeavenEndlessEndFightResponse& reply) {
        // endNight accepts a night once, so a report that is sent again has to be dealt with by
        // answerOnce.
        answerOnce(player, report, reply, [&] { endNight(server, player, report, reply); });
    });

    server.on(api::HeavenEndlessRevive,
              [&](Player& player, const pb::HeavenEndlessReviveRequest& request,
                  pb::HeavenEndlessReviveResponse& reply) {
                  auto& moon = *player.mutable_moon();
                  // The number of the revival that is being bought, and the request must name the
                  // same one. After the first revival 2 is expected, so a repeated request for
                  // number 1 is refused instead of being paid twice.
                  const int count = moon.revivals() + 1;
                  require(moon.started() && request.count() == count &&
                              request.cash() == moon::revivalCash(count),
                          1001);
                  Belongings(rules, player).payCash(request.cash());
                  moon.set_revivals(count);
                  reply.set_result(1);
              });
}

} // namespace server
