#pragma once

#include "engine/Then.hpp"

#include <functional>
#include <memory>

class Stage;

// The way into every fight: the stage is made, which finds whatever is wrong with it; it asks the
// server; all that it needs is loaded; and the battlefield takes the place of the running scene.
// `then` hears whether there will be a fight, while the old scene still stands. If there is none,
// the player stays there and has been told why.
void startBattle(const std::function<std::unique_ptr<Stage>()>& make, engine::Then<bool> then);
