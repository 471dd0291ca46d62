#pragma once

#include "engine/Geometry.hpp"

#include <functional>
#include <string>
#include <vector>

class MainScene;

// One way to get something: what a line of the navigator shows, and where it leads.
struct ItemWay
{
    const char* icon = "";
    const char* text = "";
    engine::Color color = {};
    std::string number = {}; // of a stage only
    std::string name = {};   // of a stage or an activity
    // From the city. Nothing while the player can't go there yet.
    std::function<void(MainScene& city)> go = {};
};

// Every way to an item, in the order in which the player reads them.
std::vector<ItemWay> getWays(int item);
std::vector<ItemWay> getExperienceWays();
