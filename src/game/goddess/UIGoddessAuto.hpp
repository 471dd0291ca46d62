#pragma once

#include "game/scenes/Screen.hpp"

#include <functional>

// Asks whether diamonds shall buy the toys that are missing.
class UIGoddessAuto : public Screen
{
public:
    UIGoddessAuto(int diamonds, std::function<void()> buy);
};
