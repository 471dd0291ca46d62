#pragma once

#include "rules/definitions/Definitions.hpp"
#include "server/Account.pb.h"

namespace server {

// The hell dungeon: cities of floors, floors of roads, and each road is a stage.

// Whether the player has got as far as a road.
bool isRoadOpen(const Definitions& rules, const Player& player, const define::Section& road);

// Whether all roads of its floor are won, so that it can be swept.
bool isFloorCleared(const Definitions& rules, const Player& player, const define::Section& road);

// Tries that are left today, in all cities together.
int hellTriesLeft(const Definitions& rules, const Player& player);

} // namespace server
