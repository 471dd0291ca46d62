#pragma once

#include "rules/Activities.hpp"
#include "rules/definitions/Definitions.hpp"
#include "server/Account.pb.h"

#include <ctime>

namespace server {

// What an activity gives for a value, or nothing.
const define::Activity* activityRow(const Definitions& rules, int type, int value);

// The player's progress in an activity; it begins when first asked for.
pb::ActivityPB& progressOf(const Definitions& rules, Player& player, activity::Type type);

// Whether an activity that lasts from one date to another goes on.
bool isRunning(const Definitions& rules, activity::Type type, std::int64_t now);
// Adds to the sum that a ladder rewards, while it goes on.
void countTowards(const Definitions& rules, Player& player, activity::Type type, int amount);

// The first visit of a day, and when the one before was.
void startDay(const Definitions& rules, Player& player, const std::tm& before, const std::tm& today,
              std::int64_t now);

// The daily box of VIPs waits from the moment on at which somebody becomes one.
void followVip(const Definitions& rules, Player& player);

// Counts the seconds since the player was last heard of, unless that was too long ago. In a fight
// nothing is heard of him: that time counts once the fight is reported.
void countOnlineTime(const Definitions& rules, Player& player, int seconds);
void countFight(Player& player);

} // namespace server
