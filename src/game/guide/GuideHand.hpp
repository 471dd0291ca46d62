#pragma once

#include "engine/Sprite.hpp"

// The hand of every guide. It stands at the point that it shows, upright below it or mirrored above
// it, and bobs.
class GuideHand : public engine::Node
{
public:
    // What of its picture stands at that point: by default its wrist.
    explicit GuideHand(engine::Vec2 anchor = {0.5f, 0});

    void pointAt(engine::Vec2 place, bool fromAbove);
    void pointLeftAt(engine::Vec2 fingertip);

private:
    engine::Sprite& picture_;
};
