#pragma once

#include "engine/Node.hpp"

#include <string>

// What a battlefield looks like: its ground, in pieces that lie side by side, and what stands in
// front of the figures.
class Scenery
{
public:
    // Ground goes behind what `map` holds, the rest onto `foreground`.
    Scenery(const std::string& id, engine::Node& map, engine::Node& foreground);
    // What there is to see of a map of this size.
    static engine::Rect ground(const std::string& id, engine::Size map);
};
