#pragma once

#include "engine/Actions.hpp"

namespace engine {

// Shakes a node by up to this much. Calms down on the way, and ends where the node would be without
// it.
TweenAction shake(double seconds, Vec2 strength);

} // namespace engine
