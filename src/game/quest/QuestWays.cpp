/*
 * The current ways are held weakly, so questWays() gives null once their owner is gone, and
 * callers must check for that.
 */
#include "game/quest/QuestWays.hpp"

#include <utility>

static std::weak_ptr<const QuestWays> current;

void setQuestWays(std::weak_ptr<const QuestWays> ways)
{
    current = std::move(ways);
}

std::shared_ptr<const QuestWays> questWays()
{
    return current.lock();
}
