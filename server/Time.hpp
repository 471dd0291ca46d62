#pragma once

#include "rules/definitions/Definitions.hpp"
#include "server/Account.pb.h"

#include <cstdint>
#include <ctime>

namespace server {

// The calendar where the server stands.
std::tm localTime(std::int64_t seconds);
define::Date dateOf(const std::tm& time);
// When its clock shows this hour, some days from now.
std::int64_t momentOf(std::int64_t now, int daysLater, int hour);
// The days of the calendar, counted since 1970.
std::int64_t dayNumber(std::int64_t now);
std::int64_t startOfDay(std::int64_t now, int daysLater = 0);
std::int64_t startOfWeek(std::int64_t now); // Monday, 0:00
// A month card lasts until the thirtieth midnight, and each of them brings diamonds.
inline constexpr int daysOfMonthCard = 30;
// When arena and tower settled last.
std::int64_t lastMondayNoon(std::int64_t now);

// Brings a player up to now: energy has recovered, and with a new day begins what is
// counted by the day.
void letTimePass(const Definitions& rules, Player& player, std::int64_t now);

// Mondays at noon, the best of the arena are rewarded. It happens when they come by, or before they
// lose the place that they had then.
void sendArenaReward(const Definitions& rules, Player& player, std::int64_t now);
// For a place that was won in time and told of too late: what it earns beyond the one before.
void sendLateArenaReward(const Definitions& rules, Player& player, int before, std::int64_t now);

} // namespace server
