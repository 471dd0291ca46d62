#include "server/activity.hpp"

#include "rules/Api.hpp"
#include "rules/Errors.hpp"
#include "rules/Limits.hpp"
#include "server/Belongings.hpp"
#include "server/Features.hpp"
#include "server/Server.hpp"
#include "server/Time.hpp"
#include "server/heroes.hpp"
#include "server/mail.hpp"

#include <algorithm>
#include <cmath>

namespace server {

namespace {

using namespace activity;

// How many rewards an activity has that are taken once each.
int stepsOf(Type type)
{
    switch (type) {
    case monthlyLogin: return loginBoxes.size();
    case online: return onlineGifts.size();
    case Type::level: return levelGifts;
    default: return 1;
    }
}

// Takes one step of an activity, which must have been reached and not been taken.
void takeStep(pb::ActivityPB& progress, int step, bool reached)
{
    require(step >= 0 && step < progress.complete_size(), 1001);
    require(reached, 9005);
    require(progress.complete(step) == 1, 9001);
    progress.set_complete(step, 0);
}

template <std::size_t Count>
int stepOf(const std::array<int, Count>& thresholds, int value)
{
    const auto* step = std::ranges::find(thresholds, value);
    return step == thresholds.end() ? -1 : static_cast<int>(step - thresholds.begin());
}

bool runs(const define::Activity& row, std::int64_t now)
{
    const define::Date date = dateOf(localTime(now));
    return row.start_date <= date && (!row.end_date || date < row.end_date);
}

// The ladders of recharges and spending: a step can be taken as often as it was reached, and no
// more often than it has rewards.
int waitingOn(const define::Activity& row, const pb::ActivityPB& progress,
              const pb::ActivityTimesPB& rung)
{
    const int reached =
        progress.type() == singleRecharge ? rung.alltimes() : progress.value() >= rung.value();
    return std::min(reached, row.reward_times) - rung.times();
}

void takeRung(const Definitions& rules, pb::ActivityPB& progress, int threshold, std::int64_t now)
{
    const auto* const row = activityRow(rules, progress.type(), threshold);
    auto& rungs = *progress.mutable_times();
    const auto rung = std::ranges::find(rungs, threshold, &pb::ActivityTimesPB::value);
    require(row && rung != rungs.end(), 1001);
    require(runs(*row, now), 9004);
    const int waiting = waitingOn(*row, progress, *rung);
    require(waiting > 0, rung->times() > 0 ? 9001 : 9005);
    rung->set_times(rung->times() + 1);
}

// The ladders begin anew each month. What nobody has fetched comes by mail.
void endLadders(const Definitions& rules, Player& player, std::int64_t now)
{
    pb::MailInfo gifts;
    auto& all = *player.mutable_info()->mutable_activity();
    for (const auto& progress : all)
        for (const auto& rung : progress.times())
            if (const auto* const row = activityRow(rules, progress.type(), rung.value()))
                for (int i = waitingOn(*row, progress, rung); i > 0; --i)
                    for (const auto& gift : row->reward_list)
                        enclose(gifts, gift.type, gift.id, gift.amount(player.info().vip()));
    const auto isLadder = [](const pb::ActivityPB& one) { return one.type() >= recharged; };
    all.erase(std::remove_if(all.begin(), all.end(), isLadder), all.end());
    const auto& list = gifts.reward_list();
    for (int first = 0; first < list.size(); first += limit::gifts) {
        auto mail = letter("上个月的奖励", "充值和消费的奖励还剩这些没领，我们给你收在信封里了。");
        for (int i = first; i < std::min(first + limit::gifts, list.size()); ++i)
            *mail.add_reward_list() = list[i];
        sendMail(player, mail, now);
    }
}

// The gift that comes next; past the last one when all were taken today.
int nextOnlineGift(const pb::ActivityPB& progress)
{
    return static_cast<int>(std::ranges::find(progress.complete(), 1) -
                            progress.complete().begin());
}

// Online gifts come one after the other, each after its own time.
void takeOnlineGift(pb::ActivityPB& progress, int seconds)
{
    const int gift = stepOf(onlineGifts, seconds), next = nextOnlineGift(progress);
    require(gift < 0 || gift >= next, 9001);
    takeStep(progress, gift, gift == next && progress.value() >= seconds);
    progress.set_value(0);
}

// The day of a role's life, from 1. The clock may have been ahead when it was made.
int daySinceJoining(const Player& player, std::int64_t now)
{
    const auto noon = [](std::int64_t time) { return momentOf(time, 0, 12); };
    const auto days =
        std::lround(static_cast<double>(noon(now) - noon(player.info().create_time())) / 86400);
    return std::max(1, static_cast<int>(days) + 1);
}

// The first recharge brings more in a role's first week. The client names no step.
int stepOfFirstRecharge(const Player& player, std::int64_t now)
{
    return daySinceJoining(player, now) <= 7 ? 1 : 2;
}

// The pool is open for an hour in the morning and one in the evening.
void takePool(pb::ActivityPB& progress, std::int64_t now)
{
    const std::tm clock = localTime(now);
    require(clock.tm_hour == 9 || clock.tm_hour == 21, 9004);
    // The minute in which it opened: hours begin at others in Greenwich than in some time zones.
    const int opened = static_cast<int>((now - clock.tm_min * 60 - clock.tm_sec) / 60);
    require(progress.value() != opened, 9001);
    progress.set_value(opened);
}

void claim(const Definitions& rules, Player& player, int type, int value, std::int64_t now)
{
    auto& progress = progressOf(rules, player, static_cast<Type>(type));
    const auto& info = player.info();
    switch (type) {
    case dailyLogin: takeStep(progress, 0, (progress.value() + 6) % 7 + 1 == value); break;
    case monthlyLogin:
        takeStep(progress, stepOf(loginBoxes, value), progress.value() >= value);
        break;
    case vipLogin: takeStep(progress, 0, info.vip() >= 1 && info.vip() == value); break;
    case pool: takePool(progress, now); break;
    case vipPool:
        require(info.vip() >= 1, 9005);
        takePool(progress, now);
        break;
    case online: takeOnlineGift(progress, value); break;
    case Type::level: takeStep(progress, value - 1, info.level() >= value * levelsPerGift); break;
    case firstRecharge:
        require(info.accumulatedrecharge() > 0, error::noRecharge);
        takeStep(progress, 0, true);
        break;
    case recharged:
    case spent:
    case singleRecharge: takeRung(rules, progress, value, now); break;
    default: refuse(1001);
    }
}

// VIPs get the day's reward several times over.
int timesOfLogin(const Definitions& rules, int vip)
{
    return 1 + static_cast<int>(rules.vips.get(vip).login_bonus_multiply);
}

// A box of the month waits from the day its count is reached until it is taken. What waits is 1 and
// all else 0, for the client shows a red dot as long as there is a 1.
void countMonth(pb::ActivityPB& progress, bool newMonth)
{
    const int days = newMonth ? 1 : progress.value() + 1;
    progress.set_value(days);
    for (int box = 0; box < progress.complete_size(); ++box)
        if (days <= loginBoxes[box]) progress.set_complete(box, days == loginBoxes[box]);
}

// Gifts that nobody can grow up to count as taken.
void offerLevelGifts(pb::ActivityPB& progress, int level)
{
    for (int gift = level / levelsPerGift; gift < progress.complete_size(); ++gift)
        progress.set_complete(gift, (gift + 1) * levelsPerGift <= limit::mainLevel);
}

} // namespace

const define::Activity* activityRow(const Definitions& rules, int type, int value)
{
    const auto row = std::ranges::find_if(rules.activities, [&](const auto& entry) {
        return entry.second.type == type && entry.second.value == value;
    });
    return row == rules.activities.end() ? nullptr : &row->second;
}

pb::ActivityPB& progressOf(const Definitions& rules, Player& player, Type type)
{
    auto& activities = *player.mutable_info()->mutable_activity();
    const auto found = std::ranges::find(activities, type, &pb::ActivityPB::type);
    if (found != activities.end()) return *found;
    auto& progress = *activities.Add();
    progress.set_type(type);
    for (int step = 0; step < stepsOf(type); ++step) progress.add_complete(1);
    if (type >= recharged)
        for (const auto& [key, row] : rules.activities)
            if (row.type == type) progress.add_times()->set_value(row.value);
    return progress;
}

bool isRunning(const Definitions& rules, Type type, std::int64_t now)
{
    return std::ranges::any_of(rules.activities, [&](const auto& entry) {
        return entry.second.type == type && runs(entry.second, now);
    });
}

void countTowards(const Definitions& rules, Player& player, Type type, int amount)
{
    auto& progress = progressOf(rules, player, type);
    if (isRunning(rules, type, player.seen())) progress.set_value(progress.value() + amount);
}

void startDay(const Definitions& rules, Player& player, const std::tm& before, const std::tm& today,
              std::int64_t now)
{
    // A day ends at midnight, so yesterday is whatever comes out of the day before today's.
    std::tm yesterday = today;
    --yesterday.tm_mday;
    std::mktime(&yesterday);
    const bool inARow = before.tm_yday == yesterday.tm_yday && before.tm_year == yesterday.tm_year;

    auto& daily = progressOf(rules, player, dailyLogin);
    daily.set_value(inARow ? daily.value() + 1 : 1);
    daily.set_complete(0, 1);
    const bool newMonth = before.tm_mon != today.tm_mon || before.tm_year != today.tm_year;
    countMonth(progressOf(rules, player, monthlyLogin), newMonth);
    progressOf(rules, player, vipLogin).set_complete(0, player.info().vip() >= 1);
    auto& stay = progressOf(rules, player, online);
    stay.set_value(0);
    for (auto& gift : *stay.mutable_complete()) gift = 1;
    offerLevelGifts(progressOf(rules, player, Type::level), player.info().level());
    if (newMonth) endLadders(rules, player, now);
    for (const Type type : {firstRecharge, rechargePack, recharged, spent, singleRecharge})
        progressOf(rules, player, type);
}

void followVip(const Definitions& rules, Player& player)
{
    auto& box = progressOf(rules, player, vipLogin);
    if (box.value() == 0 && player.info().vip() >= 1) box.set_complete(0, 1);
    box.set_value(player.info().vip());
}

void countOnlineTime(const Definitions& rules, Player& player, int seconds)
{
    constexpr int longestSilence = 60; // in the city the client asks for news every 30 seconds
    if (seconds <= longestSilence) {
        auto& progress = progressOf(rules, player, online);
        progress.set_value(progress.value() + seconds);
    } else if (player.has_fight()) {
        player.mutable_fight()->set_silence(player.fight().silence() + seconds);
    }
}

void countFight(Player& player)
{
    for (auto& progress : *player.mutable_info()->mutable_activity())
        if (progress.type() == online)
            progress.set_value(progress.value() + player.fight().silence());
}

void answerActivities(Server& server)
{
    server.on(api::ActivityInfo, [&](Player& player, const pb::ActivityInfoRequest& request,
                                     pb::ActivityInfoResponse& reply) {
        if (request.type() != untilOnlineGift) {
            reply.add_value(daySinceJoining(player, server.now()));
            return;
        }
        const auto& progress = progressOf(server.rules, player, online);
        const int next = nextOnlineGift(progress);
        const bool over = next == progress.complete_size();
        reply.add_value(over ? 0 : std::max(0, onlineGifts[next] - progress.value()));
    });

    server.on(api::ActivityPB, [&](Player& player, const pb::RewardLoginRequest& request,
                                   pb::RewardLoginResponse& reply) {
        const int type = request.type(), value = request.value();
        claim(server.rules, player, type, value, server.now());
        const int step = type == firstRecharge ? stepOfFirstRecharge(player, server.now()) : value;
        const auto* row = activityRow(server.rules, type, step);
        require(row, 9004);
        const int vip = player.info().vip();
        const int times = type == dailyLogin ? timesOfLogin(server.rules, vip) : 1;
        Belongings belongings(server.rules, player);
        for (const auto& reward : row->reward_list)
            *reply.add_reward_list() =
                belongings.give(reward.type, reward.id, times * reward.amount(vip));
        reply.set_type(type);
        *reply.mutable_player_info()->mutable_activity() = player.info().activity();
    });
}

} // namespace server
