/*
 * Turns timestamps into moments of the server's local calendar and uses them to bring a player's
 * record up to the present. letTimePass is the centre: it refills what grows by the second, renews
 * what is counted by the day when the calendar day has changed, and sends the letters that fell
 * due. Two marks in the player drive this: seen, the last visit, and dated, how far the days have
 * been counted. Both are stored last, because the steps before still measure from their old
 * values.
 */
#include "server/Time.hpp"

#include "rules/Goods.hpp"
#include "rules/Limits.hpp"
#include "server/activity.hpp"
#include "server/arena.hpp"
#include "server/camp.hpp"
#include "server/fights.hpp"
#include "server/hell.hpp"
#include "server/mail.hpp"
#include "server/moon.hpp"
#include "server/pet.hpp"
#include "server/quest.hpp"
#include "server/tower.hpp"

#include <algorithm>

namespace server {

namespace {

// Also the key by which hasArenaReward recognises a letter already sent. If the text changes,
// letters stored under the old title no longer match.
constexpr const char* arenaLetter = "竞技场周一见";

void recoverEnergy(pb::PlayerInfo& info, int now)
{
    // Whole points only. If a point took 300 seconds, 700 seconds would give 2 and the update time
    // would advance by 600, so the other 100 count towards the next point.
    const int points = (now - info.energy_update_time()) / limit::secondsPerEnergy;
    const int missing = info.default_max_energy() - info.energy();
    // Also true when energy is at or above the maximum: a surplus is kept, and the wait for the
    // next point starts from now.
    if (missing <= points) {
        if (missing > 0) info.set_energy(info.default_max_energy());
        info.set_energy_update_time(now);
    } else {
        info.set_energy(info.energy() + points);
        info.set_energy_update_time(info.energy_update_time() + points * limit::secondsPerEnergy);
    }
    info.set_recover_energy_next_time(info.energy_update_time() + limit::secondsPerEnergy - now);
}

// Also for the days on which the player didn't come.
void sendMonthCard(Player& player, std::int64_t before, std::int64_t now)
{
    constexpr int diamondsADay = 2000;
    const std::int64_t last = std::min(now, player.month_card());
    // Walks the midnights after before, up to and including the last one the card covers. From
    // Monday 15:00 to Thursday 9:00 that makes three letters, each dated at its own midnight.
    for (auto day = startOfDay(before, 1); day <= last; day = startOfDay(day, 1)) {
        const bool goesOn = startOfDay(day, 1) <= player.month_card();
        auto mail = letter("月亮的包裹", goesOn ? "今天的钻石到了。早点睡，明天还有。"
                                                : "今天的钻石到了，这是最后一包。早点睡。");
        enclose(mail, pb::DefineRewardItem::CASH, 0, diamondsADay);
        sendMail(player, mail, day);
    }
}

} // namespace

std::tm localTime(std::int64_t seconds)
{
    const std::time_t time = seconds;
    std::tm local{};
    localtime_r(&time, &local);
    return local;
}

define::Date dateOf(const std::tm& time)
{
    return {time.tm_year + 1900, time.tm_mon + 1, time.tm_mday,
            time.tm_hour,        time.tm_min,     time.tm_sec};
}

std::int64_t momentOf(std::int64_t now, int daysLater, int hour)
{
    std::tm day = localTime(now);
    day.tm_mday += daysLater;
    day.tm_hour = hour;
    // mktime carries fields that are out of range, so day 31 plus 1 becomes the first of the next
    // month and negative offsets reach back across months.
    day.tm_min = day.tm_sec = 0;
    day.tm_isdst = -1; // some nights are longer than others
    return std::mktime(&day);
}

std::int64_t dayNumber(std::int64_t now)
{
    constexpr int secondsADay = 24 * 60 * 60;
    return dateOf(localTime(now)).at(0) / secondsADay;
}

std::int64_t startOfDay(std::int64_t now, int daysLater)
{
    return momentOf(now, daysLater, 0);
}

static int daysSinceMonday(const std::tm& day)
{
    // tm_wday counts from Sunday as 0: Monday gives 0, Sunday gives 6.
    return (day.tm_wday + 6) % 7;
}

std::int64_t startOfWeek(std::int64_t now)
{
    return startOfDay(now, -daysSinceMonday(localTime(now)));
}

std::int64_t lastMondayNoon(std::int64_t now)
{
    constexpr int noon = 12;
    const std::tm day = localTime(now);
    // Monday before noon still belongs to the week before: at 11:59 the answer is seven days back,
    // at 12:00 it is today.
    const bool isMorning = day.tm_wday == 1 && day.tm_hour < noon;
    return momentOf(now, isMorning ? -7 : -daysSinceMonday(day), noon);
}

constexpr int mostRepeated = 60 * 60; // seconds in which no midnight comes twice

// Up to when the player's days have been counted.
static std::int64_t datedOf(const Player& player)
{
    // With seen at 23:50 and dated at 0:05, after the clock was set back, the new day has already
    // begun and must not begin again.
    const bool isRepeated = player.dated() <= player.seen() + mostRepeated;
    return isRepeated ? std::max(player.seen(), player.dated()) : player.seen();
}

// A player who lost his place after the prizes were given has had his letter already.
static bool hasArenaReward(const Player& player, std::int64_t monday)
{
    return std::ranges::any_of(player.mails(), [monday](const pb::MailInfo& mail) {
        return mail.title() == arenaLetter && mail.timestamp() >= monday;
    });
}

// What the player's place earns, less what he was sent for another.
static void sendArenaLetter(const Definitions& rules, Player& player, int sent, std::int64_t now,
                            const char* text)
{
    // A rank without a row earns nothing, so the list is empty.
    const auto rewardOf = [&rules](int rank) {
        const auto* const row = rules.rankRewards.find(define::RankReward::arenaKey(rank));
        return row ? row->reward_list : std::vector<define::Reward>();
    };
    auto mail = letter(arenaLetter, text);
    for (const auto& reward : rewardOf(player.arena().rank())) {
        int num = reward.num;
        for (const auto& other : rewardOf(sent))
            if (other.id == reward.id) num -= other.num;
        // If the new place earns 500 of an item and the other earned 300, 200 are enclosed.
        // Without any surplus no letter goes out.
        if (num > 0) enclose(mail, reward.type, reward.id, num);
    }
    if (mail.reward_list_size()) sendMail(player, mail, now);
}

// Pays for the rank held at the time of the call, so it has to run before that rank changes.
void sendArenaReward(const Definitions& rules, Player& player, std::int64_t now)
{
    const auto monday = lastMondayNoon(now);
    if (datedOf(player) >= monday || hasArenaReward(player, monday)) return;
    sendArenaLetter(rules, player, 0, now, "上周你坐得很稳，椅子让我们谢谢你。");
}

void sendLateArenaReward(const Definitions& rules, Player& player, int before, std::int64_t now)
{
    sendArenaLetter(rules, player, before, now, "原来你早就换了把更好的椅子，这份是它补给你的。");
}

// The server's clock had been set wrong when the player was here last. What waits for that time is
// due now, and a month card lasts no longer than what was paid for.
static void leaveWrongTime(const Definitions& rules, Player& player, std::int64_t now)
{
    // Each min below pulls a moment that lies ahead back to now and leaves past ones alone.
    const int second = static_cast<int>(now);
    auto& info = *player.mutable_info();
    info.set_energy_update_time(std::min(info.energy_update_time(), second));
    for (auto& pet : *info.mutable_petlist())
        pet.set_mood_update_time(std::min(pet.mood_update_time(), second));
    for (auto& slave : *info.mutable_slavelist()) {
        auto& hero = *slave.mutable_cardinfo();
        hero.set_hell_dead_time(std::min(hero.hell_dead_time(), second));
    }
    for (auto& mail : *player.mutable_mails())
        mail.set_timestamp(std::min(mail.timestamp(), second));
    player.mutable_arena()->set_ready(std::min(player.arena().ready(), now));
    player.mutable_camp()->set_ready(std::min(player.camp().ready(), now));
    for (auto& [pool, free] : *player.mutable_free_draws()) free = std::min(free, now);

    // Two cards bought make 60 days, so the card can end no later than the sixtieth midnight from
    // now.
    int paid = 0; // days
    for (const auto& [id, times] : player.packs())
        if (rules.iaps.get(id).pack_level == pack::monthCard) paid += times * daysOfMonthCard;
    player.set_month_card(std::min(player.month_card(), startOfDay(now, paid)));
}

void letTimePass(const Definitions& rules, Player& player, std::int64_t now)
{
    // A clock that is set back by a little stands still until it has caught up. One that was
    // further ahead was a mistake, but no midnight comes twice within an hour.
    constexpr int mostCorrection = 5 * 60;
    const std::int64_t dated = datedOf(player);
    // At 12:00, a dated of 12:30 is kept, while one of 14:00 is dropped for now. This must be
    // worked out before now is moved below.
    const std::int64_t date = dated > now + mostRepeated ? now : std::max(now, dated);
    if (player.seen() > now + mostCorrection)
        leaveWrongTime(rules, player, now);
    else
        now = std::max(now, player.seen());
    recoverEnergy(*player.mutable_info(), static_cast<int>(now));
    recoverMoods(rules, player, now);
    const auto before = localTime(dated), today = localTime(date);
    // The year is compared too, or a return on the same day a year later would look like no
    // change.
    if (before.tm_yday != today.tm_yday || before.tm_year != today.tm_year) {
        for (auto& [id, section] : *player.mutable_sections()) section.set_times(0);
        renewTries(*player.mutable_arena(), duelsLeft(rules, player));
        player.mutable_arena()->clear_resets();
        renewTries(*player.mutable_hell(), hellTriesLeft(rules, player));
        startDayOfMoon(player, now);
        startDayOfCamp(player, date);
        renewTries(*player.mutable_tower(), challengesLeft(player));
        player.mutable_tower()->clear_refills();
        startDay(rules, player, before, today);
        sendMonthCard(player, dated, now);
    }
    startDayOfQuests(rules, player, dated, date);
    sendArenaReward(rules, player, now);
    followVip(rules, player);
    // After a wrong clock seen can still lie ahead of now, hence the floor of 0.
    countOnlineTime(rules, player,
                    static_cast<int>(std::max<std::int64_t>(0, now - player.seen())));
    player.set_seen(now);
    player.set_dated(date);
}

} // namespace server
