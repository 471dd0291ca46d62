#pragma once

#include "rules/definitions/Definitions.hpp"
#include "server/Account.pb.h"

namespace server {

// Where no player stands, on the arena's ladder or wherever else players meet, one of the house
// does: with mercenaries, a pet and clothes like anybody.

// How far somebody has come.
struct Progress
{
    int level = 1;
    int star = 1;     // of all heroes
    int clothes = 0;  // of the main hero, as far as they are strengthened
    int wardrobe = 0; // of the mercenaries
    int companions = 4;
    bool jewels = false; // for all of them, the best
};

// As players usually are at a level.
Progress usualAt(int level);

// The same number is always the same player, whose id tells it.
Player oneOfTheHouse(const Definitions& rules, int number, const Progress& progress);

} // namespace server
