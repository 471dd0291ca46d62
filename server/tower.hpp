#pragma once

#include "rules/definitions/Definitions.hpp"
#include "server/Account.pb.h"

#include <vector>

namespace server {

class Server;

// What the player's place on the tower's ladder earned in the week that ended last, once.
std::vector<define::Reward> takeTowerReward(const Server& server, Player& player);

// On the ladder, today.
int challengesLeft(const Player& player);

} // namespace server
