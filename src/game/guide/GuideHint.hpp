#pragma once

#include "engine/Widget.hpp"

#include <string>
#include <vector>

// What a guide says, in a box that stands where its lower left corner is put.
class GuideHint : public engine::Widget
{
public:
    GuideHint();

    // One line below the other; each may have mark-up of its own. The mark tells that a tap
    // goes on.
    void say(const std::vector<std::string>& lines, bool goesOnByTap);
    // Who says it, if it is somebody: "mz", "hero" or "npc".
    void showSpeaker(const std::string& speaker);
};
