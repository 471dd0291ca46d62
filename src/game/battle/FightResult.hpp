#pragma once

#include "game/player/FightCard.hpp"

#include <memory>
#include <string>
#include <vector>

namespace pb {
class EndFightResponse;
}

// How a fight of the campaign or in hell came out, for the screen that shows it. The player's
// records hold all of it already.
struct FightResult
{
    bool won = false;
    int stars = 0;
    std::string lacking = {}; // what it would have taken for all stars
    std::vector<FightCard> cards; // who fought, with what is left of them
    std::shared_ptr<const pb::EndFightResponse> reply;
};
