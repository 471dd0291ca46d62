#pragma once

#include "game/scenes/Screen.hpp"

// The marquee: one line at a time slides through it, from right to left. Touches pass.
class BulletinMessageBox : public Screen
{
public:
    BulletinMessageBox();

    // Shows what waits, line by line; goes on if it runs already.
    void starRunAction();
    void closeRunAction();

private:
    void updateRunAction();

    Node* text_ = nullptr; // the line that slides
    TimerHandle steps_;
};
