#pragma once

#include "rules/definitions/Definitions.hpp"
#include "server/Account.pb.h"

#include <vector>

namespace server {

class Server;

// All attack on one day and defend on the next.
void startDayOfCamp(Player& player, std::int64_t now);

// What the player's place of yesterday has earned, once.
std::vector<define::Reward> takeCampReward(const Server& server, Player& player);

} // namespace server
