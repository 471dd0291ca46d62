/*
 * Slides an inner container under a clipped view, with an offset that rests between limit() and 0.
 * A touch goes through onTouch() to drag(), which samples the offset; at its end velocity() makes
 * a speed of the samples and letGo() has glide() run in each frame. Scrolls by code and by the
 * wheel go through rideTo() instead. Both kinds of movement share motion_, so starting one ends
 * the other, and both change the offset through move().
 */
#include "engine/ScrollView.hpp"

#include "engine/Loop.hpp"
#include "engine/Painter.hpp"

#include <algorithm>

namespace engine {

// How far a finger goes before its press becomes a scroll.
static constexpr float slack = 12;
// Beyond its edges the content follows the finger only in part.
static constexpr float resistance = 0.4f;
// How fast free movement dies down, and how fast content comes back from beyond an edge, per
// second.
static constexpr float friction = 2.6f;
// Takes the place of friction beyond an edge: a tenth of a second leaves about a sixth of the
// speed.
static constexpr float brake = 18;
// A tenth of a second leaves about a third of the distance to the edge.
static constexpr float pull = 11;
// In pixels per second. The speed shrinks by a factor and would not reach zero by that alone, so
// below this it is set to zero.
static constexpr float slowest = 12;
// A touch on content that runs faster than this only stops it.
static constexpr float rushing = 150;
// The last moments of a drag decide how fast it is let go.
static constexpr double memory = 0.1;

ScrollView::ScrollView(Direction direction, Size size) : direction_(direction)
{
    setTouchEnabled(true);
    // Added before setContent(), which sends later additions into this container.
    inner_ = &add(make<Widget>());
    setContent(*inner_);
    ScrollView::setSize(size);
}

ScrollView::ScrollView(const ScrollView& other)
    : Widget(other),
      direction_(other.direction_),
      offset_(other.offset_)
{
    // The copy must steer its own inner container, not the one of `other`. A drag, a running
    // movement and the scroll handler are not taken along.
    inner_ = static_cast<Widget*>(children().front().get());
    setContent(*inner_);
}

std::shared_ptr<Node> ScrollView::clone() const
{
    return std::shared_ptr<ScrollView>(new ScrollView(*this));
}

void ScrollView::setSize(Size view)
{
    // An inner container that was as large as the view stays so.
    const Size before = size();
    const Size inner = innerSize();
    resize(view, {inner.width > before.width ? inner.width : view.width,
                  inner.height > before.height ? inner.height : view.height});
}

void ScrollView::setInnerSize(Size inner)
{
    resize(size(), inner);
}

void ScrollView::resize(Size view, Size inner)
{
    // The distance from the top is what stays: view 100, inner 300 and offset -200 show the top;
    // with inner 500 the limit becomes -400, and so does the offset.
    const float fromTop = offset_.y - limit().y;
    Widget::setSize(view);
    inner_->setSize({std::max(inner.width, view.width), std::max(inner.height, view.height)});
    const Vec2 offset{offset_.x, limit().y + fromTop};
    // Content that moves may be beyond an edge, and is left there for the movement to bring back.
    move(moving() ? offset : within(offset));
}

Vec2 ScrollView::limit() const
{
    return {size().width - innerSize().width, size().height - innerSize().height};
}

Vec2 ScrollView::within(Vec2 offset) const
{
    const Vec2 least = limit();
    return {std::clamp(offset.x, least.x, 0.f), std::clamp(offset.y, least.y, 0.f)};
}

void ScrollView::move(Vec2 offset)
{
    if (offset == offset_) return;
    // Stored first, so that the scroll handler already reads the new offset.
    offset_ = offset;
    place(offset);
    guard(scrolled_);
}

void ScrollView::halt()
{
    motion_.cancel();
    speed_ = {};
}

void ScrollView::setOffset(Vec2 offset)
{
    halt();
    move(within(offset));
}

void ScrollView::scrollTo(Vec2 offset, double seconds)
{
    aim_ = within(offset);
    rideTo([this, offset] { return within(offset); }, seconds);
}

void ScrollView::rideTo(std::function<Vec2()> place, double seconds)
{
    halt();
    const Vec2 way = offset_ - place();
    if (way == Vec2{}) seconds = 0;
    motion_ = everyFrame(
        [this, way, seconds, place = std::move(place), passed = 0.0](double elapsed) mutable {
            passed += elapsed;
            const float left = passed < seconds ? static_cast<float>(1 - passed / seconds) : 0;
            // Halted before the last move(), so that a scroll handler may start a new movement;
            // cameToRest() is then skipped.
            if (left == 0) halt();
            // The way left shrinks with the cube of the time left: at half time an eighth of it
            // remains. Asking place() in each frame keeps the end right when the target shifts.
            move(place() + way * (left * left * left));
            if (left == 0 && !moving()) cameToRest();
        });
}

Vec2 ScrollView::offsetToShow(const Rect& area) const
{
    return within({std::clamp(offset_.x, -area.x, size().width - area.x - area.width),
                   std::clamp(offset_.y, -area.y, size().height - area.y - area.height)});
}

// --- The finger

Vec2 ScrollView::along(Vec2 way) const
{
    return {direction_ == Direction::vertical ? 0 : way.x,
            direction_ == Direction::horizontal ? 0 : way.y};
}

bool ScrollView::goesFarEnough(const Touch& touch) const
{
    const Vec2 way = fromScreen(touch.at) - fromScreen(touch.start);
    const Vec2 mine = along(way);
    // A vertical view takes 15 down and 10 across, but not 15 down and 20 across.
    return length(mine) >= slack && length(mine) >= length(way - mine);
}

bool ScrollView::takesOver(const Touch& touch)
{
    return touchEnabled() && enabled() && (dragged_ || goesFarEnough(touch));
}

bool ScrollView::roll(Vec2 way)
{
    if (!touchEnabled() || !enabled()) return false;
    if (direction_ == Direction::horizontal && way.x == 0) way.x = -way.y;
    // During a scroll by code the next step counts from its aim, so quick turns of the wheel add
    // up: two steps of 40 from -300 end at -220, however far the first has come.
    const Vec2 from = motion_.active() && speed_ == Vec2{} ? aim_ : offset_;
    const Vec2 to = within(from + along(way));
    if (to == offset_) return false;
    scrollTo(to, 0.2);
    return true;
}

// Content that runs is stopped by a touch, which presses nothing.
bool ScrollView::lets(Vec2 screen) const
{
    return covers(screen) && !(motion_.active() && length(speed_) > rushing);
}

void ScrollView::onTouch(Press press, const Touch& touch)
{
    switch (press) {
    case Press::began:
        // This and the next line must come before halt(), which clears the speed and the motion
        // they read.
        tapped_ = length(speed_) <= rushing;
        stopped_ = motion_.active();
        halt();
        break;
    case Press::moved:
        if (dragged_ || goesFarEnough(touch)) drag(touch);
        break;
    case Press::ended:
    case Press::cancelled: {
        const Vec2 speed = dragged_ ? velocity() : Vec2{};
        const bool moved = std::exchange(dragged_, false) || std::exchange(stopped_, false);
        samples_.clear();
        // Also after a touch that only halted a movement, then with no speed: content caught
        // beyond an edge is still drawn back.
        if (moved) letGo(speed);
        break;
    }
    }
}

void ScrollView::drag(const Touch& touch)
{
    if (!dragged_) {
        halt();
        dragged_ = true;
        tapped_ = false;
    }
    Vec2 step = along(fromScreen(touch.at) - fromScreen(touch.previous));
    // Differs from the wanted offset on an axis where the step ends beyond an edge. That axis is
    // damped, so 10 pixels of finger move the content by 4; the other keeps its full step.
    const Vec2 free = within(offset_ + step);
    if (free.x != offset_.x + step.x) step.x *= resistance;
    if (free.y != offset_.y + step.y) step.y *= resistance;
    move(offset_ + step);
    const double now = loop().clock().now();
    std::erase_if(samples_, [now](const Sample& sample) { return sample.time < now - memory; });
    samples_.push_back({now, offset_});
}

Vec2 ScrollView::velocity() const
{
    if (samples_.empty()) return {};
    const Sample& first = samples_.front();
    const double time = loop().clock().now() - first.time;
    // A finger that rested before it was lifted throws nothing.
    if (time < 0.005 || time > 2 * memory) return {};
    // Measured up to now, not up to the last sample: 30 pixels since a sample 0.1 seconds old give
    // 300 per second.
    return (samples_.back().offset - first.offset) * static_cast<float>(1 / time);
}

void ScrollView::letGo(Vec2 velocity)
{
    halt();
    speed_ = velocity;
    motion_ = everyFrame([this](double elapsed) { glide(elapsed); });
}

// One direction of free movement: slows down, much faster beyond the edge, and is drawn back to it.
static void slide(float& offset, float& speed, float least, float seconds)
{
    const float edge = std::clamp(offset, least, 0.f);
    const bool beyond = offset != edge;
    offset += speed * seconds;
    // The exponential makes the loss depend on the time passed, not on the number of frames.
    speed *= std::exp(-(beyond ? brake : friction) * seconds);
    if (std::abs(speed) < slowest) speed = 0;
    if (!beyond) return;
    offset = edge + (offset - edge) * std::exp(-pull * seconds);
    if (std::abs(offset - edge) < 0.5f && speed == 0) offset = edge;
}

void ScrollView::glide(double elapsed)
{
    const auto seconds = static_cast<float>(elapsed);
    const Vec2 least = limit();
    Vec2 offset = offset_;
    slide(offset.x, speed_.x, least.x, seconds);
    slide(offset.y, speed_.y, least.y, seconds);
    const bool rests = speed_ == Vec2{} && offset == within(offset);
    if (rests) halt();
    move(offset);
    if (rests && !moving()) cameToRest();
}

void ScrollView::drawAll(Painter& painter)
{
    const auto before = painter.clip({0, 0, size().width, size().height});
    Widget::drawAll(painter);
    painter.unclip(before);
}

} // namespace engine
