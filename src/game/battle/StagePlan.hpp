/*
 * Shortens the names of the plan's types and converts areas to engine rectangles.
 */
#pragma once

#include "engine/Geometry.hpp"
#include "rules/definitions/StagePlan.hpp"

using define::StagePlan;
using define::Wave;

inline engine::Rect rectOf(const define::Area& area)
{
    return {area.x, area.y, area.width, area.height};
}
