#pragma once

#include "engine/Geometry.hpp"

#include <nlohmann/json_fwd.hpp>

#include <optional>
#include <string>
#include <vector>

// One thing that a guide points at, in the coordinates of the screen that it lies over.
struct GuideStep
{
    engine::Rect pos{}; // a point has no size
    int upOrDown = 0;   // the side of the hand: 1 below, 2 above, 0 whichever fits
    enum Touches
    {
        all = 0,    // reach the screen
        none = 1,   // does
        inside = 2, // those that begin on the target do
    };
    std::optional<int> isSwallowTouches{}; // a number there means a hint or a dimmed screen
    std::vector<std::string> des{};        // the hint, line by line
    std::optional<engine::Vec2> des_pos{}; // where it stands, if not beside the target
    bool isAddBtn = false;                 // with the mark of a tap that goes on
    bool toNextGuide = false;              // any tap leads to the next step
    bool btn_states = false;               // it stays until a screen takes it away

    // The side that the hand takes.
    int side() const;
};

// "pos" is [x, y], or [x, y, width, height].
GuideStep readGuideStep(const nlohmann::json& row);
