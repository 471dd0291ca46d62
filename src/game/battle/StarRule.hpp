#pragma once

#include "game/player/PlayerSectionInfo.hpp"

#include <string>
#include <vector>

// What the stars of a victory depend on.
enum class StarRule
{
    base,   // the hit points of what the player defends
    time,   // how long it took
    health, // of the player's hero
};

// The rules of a stage. Small stages have none: there every victory is worth all stars.
std::vector<StarRule> starRulesOf(const PlayerSectionInfo& section);

// Tells the player what it takes for all three stars.
std::string starDemands(const PlayerSectionInfo& section, const std::vector<StarRule>& rules);
