// When quests open and begin anew. Both go by the server's day, wherever the player is.

#include "game/App.hpp"
#include "game/quest/QuestManager.hpp"

#include <algorithm>
#include <cstdint>

static constexpr std::int64_t hour = 3600;
static constexpr std::int64_t day = 24 * hour;
static constexpr int zone = 8 * hour;           // ahead of UTC
static constexpr std::int64_t reset = 2 * hour; // after midnight

// When something that begins at a date, and at that hour of each later day, does so on the day that
// begins at `today`.
static std::int64_t startOn(std::int64_t today, const define::Date& date)
{
    const std::int64_t first = date.at(zone), time = date.hour * hour + date.minute * 60;
    return std::max(first, today + time);
}

int QuestManager::getQuestCountdown(int id) const
{
    const QuestInfo* const quest = getQuestDataByID(id);
    if (!quest) return 0;
    const std::int64_t now = app.GameSession->serverTime();
    const std::int64_t today = (now + zone) / day * day - zone;
    if (getQuestType(id) != pb::DefineQuestItem::TYPE_DAILY && quest->define.start_time) {
        const std::int64_t start = startOn(today, *quest->define.start_time);
        if (now < start) return static_cast<int>(start - now);
    }
    const std::int64_t next = today + reset + (now < today + reset ? 0 : day);
    return static_cast<int>(next - now);
}
