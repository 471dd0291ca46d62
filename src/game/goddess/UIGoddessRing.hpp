#pragma once

#include "game/scenes/Screen.hpp"

// How fond a goddess is of the player. Its button is there for her best friends.
class UIGoddessRing : public Screen
{
public:
    explicit UIGoddessRing(int type);
};

void openRing(Screen& opener, int type);
