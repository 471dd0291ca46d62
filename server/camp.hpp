#pragma once

#include "rules/definitions/Definitions.hpp"
#include "server/Account.pb.h"

#include <vector>

namespace server {

class Server;

// What the player's place of yesterday has earned, once.
std::vector<define::Reward> takeCampReward(const Server& server, Player& player);

} // namespace server
