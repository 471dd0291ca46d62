#pragma once

#include "server/Server.hpp"

namespace server {

// Who of the house stands at a place of the ladder where no player does. The higher, the stronger.
Player houseAt(const Definitions& rules, int rank);

// How often the player may still challenge somebody today.
int duelsLeft(const Definitions& rules, const Player& player);

} // namespace server
