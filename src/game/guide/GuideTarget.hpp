#pragma once

#include "engine/Geometry.hpp"
#include "game/common/Consts.hpp"

#include <optional>

namespace engine {
class Node;
}

// What the opening battle and the tutorial point at, known by its middle. The hand and the hint
// stand where there is room for them: over what lies low on the screen, and below all else.
struct GuideTarget
{
    engine::Vec2 middle;
    engine::Size size{};
    bool fromRight = false; // where what lies above it is to be read
    std::optional<engine::Rect> lit{}; // in place of the target alone

    bool contains(engine::Vec2 point) const;
    // Dims all else, frames it, and puts the hand there.
    void show(engine::Node& marks, const char* hole, const char* frame,
              engine::Color dim = Consts::colorLayer) const;
    // The lower left corner of a hint about it.
    engine::Vec2 hintPlace() const;

private:
    bool isLow() const;
};
