#pragma once

#include "engine/Sprite.hpp"

namespace engine {

// A blurred picture of what is on the screen now, as large as the screen, to stand below what opens
// over it. Children may be put on it. Where nothing is shown it is clear.
std::shared_ptr<Sprite> blurredView(float radius);

} // namespace engine
