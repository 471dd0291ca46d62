#pragma once

#include "engine/Widget.hpp"

#include <string>
#include <vector>

// What a guide says, in a box as large as its text. The box keeps to that edge of its place which
// is next to what the guide speaks of, so that it covers little else.
class GuideHint : public engine::Widget
{
public:
    GuideHint();

    // One line below the other; each may have mark-up of its own. The mark tells that a tap
    // goes on. The target is a point of the space that the hint has its place in.
    void say(const std::vector<std::string>& lines, bool goesOnByTap, engine::Vec2 target);
    // The portrait of the speaker: "mz", "hero" or "npc". To be set before what is said.
    void showSpeaker(const std::string& speaker);

private:
    void fit(engine::Size text, engine::Vec2 target);
};
