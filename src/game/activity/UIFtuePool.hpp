#pragma once

#include "game/scenes/Screen.hpp"

// The pool of rewards, which is open for an hour in the morning and one in the evening: one reward
// for everybody, and one more for VIPs.
class UIFtuePool : public Screen
{
public:
    UIFtuePool();

    // The player may have recharged meanwhile.
    void show() override;

private:
    // Whether it is open, which the buttons show from then on.
    bool updateButtons();
    void openPool(int activity);
};
