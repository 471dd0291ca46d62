#pragma once

#include "engine/Touch.hpp"
#include "game/guide/GuideHand.hpp"
#include "game/guide/GuideStep.hpp"

#include <functional>

// Points at one control of the screen that it lies over. Made from a step, it may also say
// something and dim all else; without one it is only the hand. The next touch ends it, unless it is
// told to stay.
class UIGuide : public engine::Node
{
public:
    // Every guide stands on its host under this tag, the new player's as well, which is another
    // class and none of our business.
    static constexpr int guideTag = 6666;
    static constexpr int guideOrder = 100;
    static UIGuide* on(const engine::Node& host);

    UIGuide();
    // `next` shows the step after this one and tells whether there is one.
    explicit UIGuide(GuideStep step, std::function<bool()> next = {});

    void pointAt(const engine::Rect& target, int side);

    void setStays(bool stays) { stays_ = stays; } // through all touches
    void exit();

private:
    void dim();
    void setDesUi();
    engine::Claim begin(const engine::Touch& touch) const;
    void end(const engine::Touch& touch);
    bool isOnTarget(engine::Vec2 screen) const;

    GuideHand& guide;
    GuideStep step_;
    std::function<bool()> next_;
    bool stays_ = false;
};
