#pragma once

#include "game/Doors.hpp"

#include <functional>
#include <map>
#include <string>

class Screen;

// What a screen is opened for, where that is something in particular.
struct Errand
{
    std::string page = {}; // the part of it to open: "elite" of the map, "sc" of the activities
    int target = 0;        // what to show there: a stage, an item, a shelf, a hero, a pet
};

// What is behind each door. City buttons, quests, guides and the navigator all come this way. What
// only opens from another screen needs no door.
using Way = std::function<void(Screen& opener, const Errand& errand)>;
std::map<Door, Way>& ways();

// Opens a screen over another one, whatever the player's level (see Gates). One that isn't built
// yet says so.
void openWay(Screen& opener, Door door, const Errand& errand = {});
