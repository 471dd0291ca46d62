/*
 * Places mask, frame, hand and hint around a target, with isLow() as the one switch between over
 * and under it.
 */
#include "game/guide/GuideTarget.hpp"

#include "game/guide/GuideHand.hpp"
#include "game/guide/GuideMask.hpp"

#include <algorithm>
#include <cmath>

using namespace engine;

static constexpr float above = 100, below = 105; // between the target and the hand's wrist

bool GuideTarget::isLow() const
{
    return middle.y < 305;
}

bool GuideTarget::contains(Vec2 point) const
{
    // The edge counts as outside, so a target without a size contains nothing.
    return std::abs(point.x - middle.x) < size.width / 2 &&
           std::abs(point.y - middle.y) < size.height / 2;
}

void GuideTarget::show(Node& marks, const char* hole, const char* frame, Color dim) const
{
    const Rect area{middle.x - size.width / 2, middle.y - size.height / 2, size.width, size.height};
    // For a height of 80, a middle at y 200 puts the wrist 140 over it, and one at y 400 puts it
    // 145 under.
    const float wrist = isLow() ? size.height / 2 + above : -size.height / 2 - below;
    marks.add(make<GuideMask>(lit.value_or(area), hole, dim), -1);
    marks.add(guideFrame(area, frame));
    auto& hand = marks.add(make<GuideHand>(), 1);
    hand.pointAt(middle + Vec2{0, wrist}, isLow());
    // This replaces the place and mirroring just set.
    if (fromRight) hand.pointLeftAt(middle + Vec2{size.width / 2, 0});
}

Vec2 GuideTarget::hintPlace() const
{
    constexpr float furthestRight = 634;
    constexpr float hintHeight = 210;
    constexpr float gap = 30;
    const float half = size.height / 2;
    const float y = isLow() ? middle.y + half + above : middle.y - half - below - hintHeight;
    const float beside = middle.x + size.width / 2 + gap;
    // At y 310 and height 80 the hint would start at -45, so it goes beside the target if that is
    // left of 634, else to y 0.
    if (y < 0 && beside < furthestRight) return {beside, middle.y - hintHeight / 2};
    return {std::min(middle.x, furthestRight), std::max(y, 0.f)};
}
