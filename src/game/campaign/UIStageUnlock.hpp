#pragma once

#include "game/scenes/Screen.hpp"

#include <functional>

class PlayerCityInfo;

// Asks whether a city of hell shall be opened for stars, and has it opened.
class UIStageUnlock : public Screen
{
public:
    UIStageUnlock(const PlayerCityInfo& city, std::function<void()> unlocked);
};
