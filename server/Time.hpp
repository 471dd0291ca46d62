#pragma once

#include "rules/definitions/Definitions.hpp"
#include "server/Account.pb.h"

#include <cstdint>
#include <ctime>

namespace server {

// The calendar where the server stands.
std::tm localTime(std::int64_t seconds);

// Brings a player up to now: energy has recovered, and with a new day begins what is
// counted by the day.
void letTimePass(const Definitions& rules, Player& player, std::int64_t now);

} // namespace server
