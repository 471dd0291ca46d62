#include "server/Time.hpp"

#include "server/activity.hpp"
#include "server/mail.hpp"
#include "server/moon.hpp"
#include "server/pet.hpp"
#include "server/quest.hpp"

#include <algorithm>

namespace server {

namespace {

constexpr int secondsPerEnergy = 300;
constexpr const char* arenaLetter = "竞技场周一见";

void recoverEnergy(pb::PlayerInfo& info, int now)
{
    const int points = (now - info.energy_update_time()) / secondsPerEnergy;
    const int missing = info.default_max_energy() - info.energy();
    if (missing <= points) {
        if (missing > 0) info.set_energy(info.default_max_energy());
        info.set_energy_update_time(now);
    } else {
        info.set_energy(info.energy() + points);
        info.set_energy_update_time(info.energy_update_time() + points * secondsPerEnergy);
    }
    info.set_recover_energy_next_time(info.energy_update_time() + secondsPerEnergy - now);
}

void sendMonthCard(Player& player, std::int64_t now)
{
    constexpr int diamondsADay = 2000;
    if (player.month_card() <= now) return;
    auto mail = letter("月亮的包裹", "今天的钻石到了。早点睡，明天还有。");
    enclose(mail, pb::DefineRewardItem::CASH, 0, diamondsADay);
    sendMail(player, mail, now);
}

} // namespace

std::tm localTime(std::int64_t seconds)
{
    const std::time_t time = seconds;
    std::tm local{};
    localtime_r(&time, &local);
    return local;
}

std::int64_t startOfDay(std::int64_t now)
{
    std::tm day = localTime(now);
    day.tm_hour = day.tm_min = day.tm_sec = 0;
    day.tm_isdst = -1;
    return std::mktime(&day);
}

std::int64_t startOfWeek(std::int64_t now)
{
    std::tm day = localTime(now);
    day.tm_mday -= (day.tm_wday + 6) % 7;
    day.tm_hour = day.tm_min = day.tm_sec = 0;
    day.tm_isdst = -1;
    return std::mktime(&day);
}

std::int64_t lastMondayNoon(std::int64_t now)
{
    std::tm day = localTime(now);
    const bool beforeNoon = day.tm_wday == 1 && day.tm_hour < 12;
    day.tm_mday -= beforeNoon ? 7 : (day.tm_wday + 6) % 7;
    day.tm_hour = 12;
    day.tm_min = day.tm_sec = 0;
    day.tm_isdst = -1;
    return std::mktime(&day);
}

// Whoever was beaten before he came by has his letter already.
static bool hasArenaReward(const Player& player, std::int64_t monday)
{
    return std::ranges::any_of(player.mails(), [monday](const pb::MailInfo& mail) {
        return mail.title() == arenaLetter && mail.timestamp() >= monday;
    });
}

void sendArenaReward(const Definitions& rules, Player& player, std::int64_t now)
{
    const auto* row = rules.rankRewards.find(define::RankReward::arenaKey(player.arena().rank()));
    const auto monday = lastMondayNoon(now);
    if (!row || player.seen() >= monday || hasArenaReward(player, monday)) return;
    auto mail = letter(arenaLetter, "上周你坐得很稳，椅子让我们谢谢你。");
    for (const auto& reward : row->reward_list) enclose(mail, reward.type, reward.id, reward.num);
    sendMail(player, mail, now);
}

void letTimePass(const Definitions& rules, Player& player, std::int64_t now)
{
    now = std::max(now, player.seen()); // a clock that was set back takes nothing away
    recoverEnergy(*player.mutable_info(), static_cast<int>(now));
    recoverMoods(rules, player, now);
    const auto before = localTime(player.seen()), today = localTime(now);
    if (before.tm_yday != today.tm_yday || before.tm_year != today.tm_year) {
        for (auto& [id, section] : *player.mutable_sections()) section.set_times(0);
        player.mutable_arena()->clear_fights();
        player.mutable_arena()->clear_bought();
        player.mutable_arena()->clear_resets();
        player.mutable_hell()->clear_fights();
        player.mutable_hell()->clear_bought();
        startDayOfMoon(player, now);
        player.mutable_camp()->clear_today();
        player.mutable_tower()->clear_fights();
        player.mutable_tower()->clear_refills();
        startDay(rules, player, before, today);
        sendMonthCard(player, now);
    }
    startDayOfQuests(rules, player, now);
    sendArenaReward(rules, player, now);
    followVip(rules, player);
    countOnlineTime(rules, player, static_cast<int>(now - player.seen()));
    player.set_seen(now);
}

} // namespace server
