#pragma once

#include "game/scenes/Screen.hpp"

#include <functional>

// From the city into the campaign: clouds draw over the screen, and below them `open` puts the map
// there.
void checkEnterPVE(Screen& opener, std::function<void()> open);
