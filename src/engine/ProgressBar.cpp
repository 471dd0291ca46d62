/*
 * Shows a picture filled up to a percentage, growing towards one of four sides, and gives tweens
 * that move this percentage over time. Both the tweens and other callers go through setPercent,
 * which keeps the value from 0 to 100, and draw turns it into a rectangle.
 */
#include "engine/ProgressBar.hpp"

#include "engine/Painter.hpp"

#include <algorithm>

namespace engine {

ProgressBar::ProgressBar(Picture picture, Grow grow) : picture_(std::move(picture)), grow_(grow)
{
    setAnchor({0.5f, 0.5f});
    setSize(picture_.size());
}

std::shared_ptr<Node> ProgressBar::clone() const
{
    return std::shared_ptr<ProgressBar>(new ProgressBar(*this));
}

// What is no number, a part of nothing, shows as empty.
void ProgressBar::setPercent(float percent)
{
    // The comparison is false for NaN, which thus becomes 0 like anything negative; 120 becomes
    // 100.
    percent_ = percent > 0 ? std::min(percent, 100.f) : 0;
}

// The part of a rectangle that is filled, in a space whose y grows upwards or, as in pictures,
// downwards.
static Rect filled(Rect whole, ProgressBar::Grow grow, float part, bool yUp)
{
    const float width = whole.width * part;
    const float height = whole.height * part;
    switch (grow) {
    case ProgressBar::Grow::right: return {whole.x, whole.y, width, whole.height};
    case ProgressBar::Grow::left:
        return {whole.x + whole.width - width, whole.y, width, whole.height};
    case ProgressBar::Grow::up:
    case ProgressBar::Grow::down: break;
    }
    // Growing up starts at the low y in the node's space but at the high y in a picture: a quarter
    // of a picture 40 high is its rows 30 to 40.
    const bool atLowY = (grow == ProgressBar::Grow::up) == yUp;
    return {whole.x, atLowY ? whole.y : whole.y + whole.height - height, whole.width, height};
}

void ProgressBar::draw(Painter& painter)
{
    if (percent_ <= 0) return;
    const Rect place = filled({0, 0, size().width, size().height}, grow_, percent_ / 100, true);
    Picture part = picture_;
    // Without slices the picture is cut like the place, so it is uncovered and not squeezed. With
    // slices the whole of it is fitted into the smaller place, which keeps its corners.
    if (!picture_.slices.any()) part.area = filled(picture_.area, grow_, percent_ / 100, false);
    painter.picture(part, place, tint());
}

TweenAction progressTo(double seconds, float percent)
{
    return std::make_unique<Tween>(seconds, [percent](Node& start) -> Tween::Step {
        // Read when the tween asks for its step, not when the action is made, so it goes on from
        // where the bar then stands. From 20 to 80, half way gives 50. A node that is no
        // ProgressBar makes the cast throw.
        const float from = dynamic_cast<ProgressBar&>(start).percent();
        return [from, percent](Node& bar, float way) {
            dynamic_cast<ProgressBar&>(bar).setPercent(from + (percent - from) * way);
        };
    });
}

TweenAction progressFromTo(double seconds, float from, float to)
{
    // Both ends are fixed beforehand, so the bar's present value is not read and the first step
    // may jump.
    return std::make_unique<Tween>(seconds, [from, to](Node&) -> Tween::Step {
        return [from, to](Node& bar, float way) {
            dynamic_cast<ProgressBar&>(bar).setPercent(from + (to - from) * way);
        };
    });
}

} // namespace engine
