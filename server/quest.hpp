#pragma once

#include "rules/definitions/Definitions.hpp"
#include "server/Account.pb.h"

namespace server {

// Tells all quests that something was done: which task, of what or whom, and how often.
void countTask(const Definitions& rules, Player& player, int task, int id, int num);

// Quests of the day are open again.
void startDayOfQuests(const Definitions& rules, Player& player);

} // namespace server
