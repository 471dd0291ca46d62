#pragma once

#include "game/scenes/Screen.hpp"

class Countdown;

// Ends the wait for the next challenge for diamonds.
class UIArenaReset : public Screen
{
public:
    explicit UIArenaReset(Countdown& wait); // of the screen that opens it

private:
    void reset();

    Countdown& wait_;
};
