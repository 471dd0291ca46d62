/*
 * Turns a touch into a percentage and draws track, fill and handle from it; separately,
 * joinHandle() makes any widget the scroll handle of a ScrollView. In the slider, onTouch() and
 * draw() use the same geometry, in which the handle's middle travels the length less one handle. A
 * joined handle works both ways: a function run in each frame places it by the view's offset, and
 * dragging it sets that offset.
 */
#include "engine/Slider.hpp"

#include "engine/Painter.hpp"
#include "engine/ScrollView.hpp"

#include <algorithm>

namespace engine {

Slider::Slider(Picture track, Picture fill, Picture handle)
    : track_(std::move(track)),
      fill_(std::move(fill)),
      handle_(std::move(handle))
{
    setAnchor({0.5f, 0.5f});
    setTouchEnabled(true);
    setSize(track_.size());
}

// The handler of onChange() is not taken along.
Slider::Slider(const Slider& other)
    : Widget(other),
      track_(other.track_),
      fill_(other.fill_),
      handle_(other.handle_),
      percent_(other.percent_)
{}

std::shared_ptr<Node> Slider::clone() const
{
    return std::shared_ptr<Slider>(new Slider(*this));
}

void Slider::setPercent(float percent)
{
    // Written so that NaN becomes 0 too.
    percent_ = percent > 0 ? std::min(percent, 100.f) : 0;
}

void Slider::onTouch(Press press, const Touch& touch)
{
    if (press == Press::cancelled) return;
    const Vec2 at = fromScreen(touch.at);
    const float room =
        upright() ? size().height - handle_.size().height : size().width - handle_.size().width;
    const float along =
        upright() ? at.y - handle_.size().height / 2 : at.x - handle_.size().width / 2;
    const float before = percent_;
    // With a width of 200 and a handle of 20, a touch at 55 gives 100 * 45 / 180 = 25. The lower
    // bound of 1 avoids dividing by zero when the handle fills the track.
    setPercent(100 * along / std::max(1.f, room));
    if (percent_ == before) return;
    changed_(percent_);
}

void Slider::draw(Painter& painter)
{
    const Size whole = size();
    const Size handle = handle_.size();
    const float part = percent_ / 100;
    const Vec2 middle{
        upright() ? whole.width / 2 : handle.width / 2 + (whole.width - handle.width) * part,
        upright() ? handle.height / 2 + (whole.height - handle.height) * part : whole.height / 2};
    // The handle may be thicker than its track.
    const auto along = [&](const Picture& picture, float length) -> Rect {
        if (upright())
            return {middle.x - picture.size().width / 2, 0, picture.size().width, length};
        return {0, middle.y - picture.size().height / 2, length, picture.size().height};
    };
    // The order matters: the fill ends at the handle's middle, and the handle is drawn over that
    // end.
    painter.picture(track_, along(track_, upright() ? whole.height : whole.width), tint());
    if (fill_.texture)
        painter.picture(fill_, along(fill_, upright() ? middle.y : middle.x), tint());
    painter.picture(
        handle_,
        {middle.x - handle.width / 2, middle.y - handle.height / 2, handle.width, handle.height},
        tint());
}

void joinHandle(ScrollView& view, Widget& handle, float bottom, float top)
{
    const auto far = [&view] { return view.innerSize().height - view.size().height; };
    const auto follow = [&view, &handle, bottom, top, far, life = view.life()] {
        if (life.expired()) return;
        handle.setVisible(far() > 0);
        if (far() <= 0) return;
        // With 400 to scroll over, offset -400 gives 1, the top, and -100 gives 0.25.
        const float shown = std::clamp(-view.offset().y / far(), 0.f, 1.f);
        handle.setPosition(handle.x(), bottom + (top - bottom) * shown);
    };
    follow();
    handle.everyFrame(follow);
    handle.setTouchEnabled(true);
    handle.onPress([&view, &handle, bottom, top, far, life = view.life(),
                    grip = 0.f](Press press, const Touch& touch) mutable {
        const float finger = handle.parent()->fromScreen(touch.at).y;
        // Keeps the distance between finger and handle, so the handle doesn't jump to the finger.
        if (press == Press::began) grip = handle.y() - finger;
        if (press != Press::moved || life.expired()) return;
        const float y = std::clamp(finger + grip, std::min(bottom, top), std::max(bottom, top));
        // The reverse of `follow`: with bottom 0, top 200 and 400 to scroll over, y 50 gives
        // offset -100.
        view.setOffset({view.offset().x, -far() * (y - bottom) / (top - bottom)});
        handle.setPosition(handle.x(), y);
    });
}

void joinHandle(ScrollView& view, Widget& handle)
{
    const float half = handle.size().height / 2;
    // The handle must already lie in its track, whose height is read once, here. A handle of 40 in
    // a track of 300 goes from 20 to 280.
    joinHandle(view, handle, half, handle.parent()->size().height - half);
    const auto follow = [&handle] { handle.parent()->setVisible(handle.visible()); };
    follow();
    handle.everyFrame(follow);
}

} // namespace engine
