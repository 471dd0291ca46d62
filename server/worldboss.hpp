#pragma once

#include "rules/definitions/Definitions.hpp"
#include "server/Account.pb.h"

#include <vector>

namespace server {

class Server;

// What the player's place in the last event has earned, once.
std::vector<define::Reward> takeWorldBossReward(const Server& server, Player& player);

} // namespace server
