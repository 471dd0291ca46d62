// When quests open and begin anew. Both go by the server's day, wherever the player is.

#include "game/App.hpp"
#include "game/quest/QuestManager.hpp"

#include <algorithm>
#include <chrono>
#include <cstdint>
#include <cstdio>

static constexpr std::int64_t hour = 3600;
static constexpr std::int64_t day = 24 * hour;
static constexpr std::int64_t zone = 8 * hour;  // ahead of UTC
static constexpr std::int64_t reset = 2 * hour; // after midnight

// When something that begins at "2015-01-31 08:00", and at that hour of each later day, does so on
// the day that begins at `today`.
static std::int64_t startOn(std::int64_t today, const std::string& start_time)
{
    int year = 0, month = 0, date = 0, hours = 0, minutes = 0;
    if (std::sscanf(start_time.c_str(), "%4d%*c%2d%*c%2d%*c%2d%*c%2d", &year, &month, &date, &hours,
                    &minutes) != 5)
        return today;
    const std::chrono::sys_days first = std::chrono::year(year) / month / date;
    const std::int64_t midnight = first.time_since_epoch().count() * day - zone;
    return std::max(midnight, today) + hours * hour + minutes * 60;
}

int QuestManager::getQuestCountdown(int id) const
{
    const QuestInfo* const quest = getQuestDataByID(id);
    if (!quest) return 0;
    const std::int64_t now = app.GameSession->serverTime();
    const std::int64_t today = (now + zone) / day * day - zone;
    if (getQuestType(id) != pb::DefineQuestItem::TYPE_DAILY) {
        const std::int64_t start = startOn(today, quest->define.start_time);
        if (now < start) return static_cast<int>(start - now);
    }
    const std::int64_t next = today + reset + (now < today + reset ? 0 : day);
    return static_cast<int>(next - now);
}
