#pragma once

#include "rules/definitions/Definitions.hpp"
#include "server/Account.pb.h"

namespace server {

// Tells all quests that something was done: which task, of what or whom, and how often.
void countTask(const Definitions& rules, Player& player, int task, int id, int num);

// Quests of the day are open again if one has begun since the player was last here. Theirs begins
// at two in the morning.
void startDayOfQuests(const Definitions& rules, Player& player, std::int64_t now);

} // namespace server
