/*
 * Draws a pointing hand over its host, and for a step with words or limits on touches also a hint
 * or a dimming mask. The constructor draws everything once from step_. After that, begin decides
 * whether a touch is shared or swallowed, and end decides whether it closes the guide or leads on
 * through next_.
 */
#include "game/guide/UIGuide.hpp"

#include "engine/Loop.hpp"
#include "game/guide/GuideHint.hpp"
#include "game/guide/GuideMask.hpp"

#include <algorithm>
#include <utility>

using namespace engine;

static constexpr Vec2 fingertip{0.5f, 0.85f}; // what of the hand lies on the target's edge
static constexpr float lowTarget = 300;       // has its hint above it
static constexpr float pointHeight = 100;     // of a low target without a size, if it has a hint

UIGuide* UIGuide::on(const Node& host)
{
    return dynamic_cast<UIGuide*>(host.childByTag(guideTag));
}

UIGuide::UIGuide() : UIGuide(GuideStep{.isSwallowTouches = GuideStep::all}) {}

UIGuide::UIGuide(GuideStep step, std::function<bool()> next)
    : guide(add(make<GuideHand>(fingertip), 1)),
      step_(std::move(step)),
      next_(std::move(next))
{
    // Comes before the height is filled in below, so the hand stays at a target that is a bare
    // point: with y 200 and no height it goes to 200, while the mask and the hint then work with a
    // height of 100.
    pointAt(step_.pos, step_.side());
    if (!step_.des.empty() && !step_.des_pos && step_.pos.y < lowTarget && step_.pos.height == 0)
        step_.pos.height = pointHeight;
    // A step that leaves this unset isn't dimmed, yet begin swallows its touches, because an empty
    // optional equals none of the values.
    const int touches = step_.isSwallowTouches.value_or(GuideStep::all);
    if (touches == GuideStep::none || touches == GuideStep::inside) dim();
    if (!step_.des.empty()) setDesUi();
    listen({.began = [this](const Touch& touch) { return begin(touch); },
            .ended = [this](const Touch& touch) { end(touch); }});
}

void UIGuide::pointAt(const Rect& target, int side)
{
    const bool above = side == 2;
    guide.pointAt({target.x + target.width / 2, above ? target.y + target.height : target.y},
                  above);
}

void UIGuide::dim()
{
    auto& mask = add(make<GuideMask>(step_.pos), -1);
    mask.add(guideFrame(step_.pos), 1);
}

// Beside the target, away from the hand.
void UIGuide::setDesUi()
{
    constexpr float rightmost = 634;
    const bool above = step_.side() == 2;
    const Rect& target = step_.pos;
    Vec2 place{std::min(target.x, rightmost), 0};
    if (target.y < lowTarget)
        place.y = target.y + (above ? 100 : target.height);
    else
        place.y = std::max(target.y - (above ? 200 : 300), 0.f);
    auto& hint = add(make<GuideHint>(), 2);
    hint.setPosition(step_.des_pos.value_or(place));
    hint.say(step_.des, step_.isAddBtn, step_.pos.middle());
}

// --- Touches

bool UIGuide::isOnTarget(Vec2 screen) const
{
    const Vec2 at = fromScreen(screen);
    const Rect& target = step_.pos;
    return at.x > target.x && at.x < target.x + target.width && at.y > target.y &&
           at.y < target.y + target.height;
}

Claim UIGuide::begin(const Touch& touch) const
{
    const auto touches = step_.isSwallowTouches;
    const bool reaches =
        touches == GuideStep::all || (touches == GuideStep::inside && isOnTarget(touch.at));
    return reaches ? Claim::share : Claim::swallow;
}

void UIGuide::end(const Touch& touch)
{
    // Here neither the place of the touch nor stays_ counts: the guide closes unless next_ answers
    // true.
    if (step_.toNextGuide) {
        if (!next_ || !next_()) exit();
        return;
    }
    // The start of the touch decides, so a finger that slides off the target before lifting still
    // ends the guide.
    if (step_.isSwallowTouches == GuideStep::inside && !isOnTarget(touch.start)) return;
    if (!stays_) exit();
}

void UIGuide::exit()
{
    removeAllChildren();
    // Must stay last: the owning pointer that comes back is dropped at once, and the guide may go
    // with it.
    remove();
}
