#pragma once

#include "game/scenes/Screen.hpp"

namespace engine {
class ScrollView;
}

// The marquee: one line at a time slides through it, from right to left, and waits while a screen
// lies over the city. Touches pass.
class BulletinMessageBox : public Screen
{
public:
    BulletinMessageBox();

    // Shows what waits, line by line; goes on if it runs already.
    void starRunAction();
    void closeRunAction();

private:
    void updateRunAction();

    engine::ScrollView& panel_;
    Node* text_ = nullptr; // the line that slides
    TimerHandle steps_;
};
