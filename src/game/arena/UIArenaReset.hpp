#pragma once

#include "game/scenes/Screen.hpp"

#include <functional>

// Ends the wait for the next challenge for diamonds.
class UIArenaReset : public Screen
{
public:
    explicit UIArenaReset(std::function<void()> done);

private:
    void reset();

    std::function<void()> done_;
};
