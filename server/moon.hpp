#pragma once

#include "server/Account.pb.h"

#include <cstdint>

namespace server {

// A new day in the moon palace. The coins that the player didn't take yesterday come by mail.
void startDayOfMoon(Player& player, std::int64_t now);

// The night that goes on has never begun.
void callOffNight(Player& player, std::int64_t now);

} // namespace server
