#pragma once

#include "engine/Node.hpp"

namespace engine {

// Whether a node waits because it or one above it was paused: neither its timers nor its actions go
// on.
inline bool isStill(const Node& node)
{
    for (const Node* one = &node; one; one = one->parent())
        if (one->still()) return true;
    return false;
}

} // namespace engine
