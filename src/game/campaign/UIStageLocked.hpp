#pragma once

#include "game/player/RewardRow.hpp"
#include "game/scenes/Screen.hpp"

#include <vector>

// While the player's finger is on a place that is still locked, this tells what opens it and what
// there is to be won. It stands beside that place and lets touches through.
class UIStageLocked : public Screen
{
public:
    UIStageLocked(const std::vector<std::string>& conditions,
                  const std::vector<RewardRow>& rewards);

    // Above or below the place, wherever there is room. What stands on top of the place, such as
    // its price, stays in view.
    void changeBackgroud(const Node& place, float onTop = 0);
};
