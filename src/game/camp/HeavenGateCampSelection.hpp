#pragma once

#include "game/scenes/Screen.hpp"

// Where a player joins one of the two camps, for good: he taps the side of the picture that he
// likes better.
class HeavenGateCampSelection : public Screen
{
public:
    HeavenGateCampSelection();

private:
    void signUp(int camp_type);
};
