#pragma once

#include "game/player/RewardRow.hpp"
#include "game/scenes/Screen.hpp"

#include <vector>

// Tells what opens a place that is still locked, and what there is to be won. It stands beside that
// place, and goes with the next touch.
class UIStageLocked : public Screen
{
public:
    UIStageLocked(const std::vector<std::string>& conditions,
                  const std::vector<RewardRow>& rewards);

    // Above or below the place, wherever there is room. What stands on top of the place, such as
    // its price, stays in view.
    void changeBackgroud(const Node& place, float onTop = 0);
};
