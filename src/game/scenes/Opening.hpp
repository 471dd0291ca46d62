#pragma once

#include "game/scenes/Screen.hpp"

#include <functional>
#include <memory>

// How a screen comes over the one that opens it. Until then it stays unseen, and no touch reaches
// what lies below.
struct Opening
{
    int order = 100;
    int tag = 0;
    // Boxes leave their opener in view.
    bool hidesOpener = true;
    // What the screen has to ask the server before there is anything to show. A no takes it away
    // again, and the opener goes on as if nothing had been.
    std::function<void(Then<bool> answered)> ask = {};
    std::function<void()> shown = {};
};

void openScreen(Screen& opener, std::shared_ptr<Screen> screen, Opening how);

// Opens a screen beside another one: first a blurred picture of the view is put behind it, then it
// is shown and its opener hidden. Its exit brings the opener back.
template <class T>
T& openOver(Screen& opener, std::shared_ptr<T> screen, Opening how = {})
{
    T& opened = *screen;
    openScreen(opener, std::move(screen), std::move(how));
    return opened;
}
