/*
 * Turns touches into a held state, and draws the button by that state and by whether it is bright.
 * Each touch settles held_ first and then drives the optional repetition of a step, which reads
 * held_ to learn whether the finger is still on the button. When drawn, a held button shrinks as a
 * whole around its middle before its face and one of its two titles are chosen.
 */
#include "engine/Button.hpp"

#include "engine/Painter.hpp"

#include <algorithm>

namespace engine {

// A held button gives way a little, all of it, so that it feels pressed even without a picture for
// it.
static constexpr float heldScale = 0.95f;

Button::Button(Picture normal, Picture held, Picture dimmed)
{
    setAnchor({0.5f, 0.5f});
    setTouchEnabled(true);
    TextStyle style;
    style.size = 28;
    style.outline = 2;
    setTitleStyle(style);
    setPictures(std::move(normal), std::move(held), std::move(dimmed));
    // The size follows the normal picture here alone; a later setPictures leaves it as it is.
    setSize(normalPicture_.size());
}

// The copy starts unpressed and without a step: the repeating function holds the address of its
// own button, so it can't be shared.
Button::Button(const Button& other)
    : Widget(other),
      normalPicture_(other.normalPicture_),
      heldPicture_(other.heldPicture_),
      dimmedPicture_(other.dimmedPicture_),
      title_(other.title_),
      dimmedTitle_(other.dimmedTitle_)
{}

std::shared_ptr<Node> Button::clone() const
{
    return std::shared_ptr<Button>(new Button(*this));
}

void Button::setPictures(Picture normal, Picture held, Picture dimmed)
{
    normalPicture_ = std::move(normal);
    heldPicture_ = std::move(held);
    dimmedPicture_ = std::move(dimmed);
}

void Button::setTitle(const std::string& title)
{
    title_.setText(title);
    dimmedTitle_.setText(title);
}

void Button::setTitleStyle(const TextStyle& style)
{
    title_.setStyle(style);
    dimmedTitle_.setStyle(style);
}

void Button::onTouch(Press press, const Touch& touch)
{
    held_ = press == Press::began || (press == Press::moved && covers(touch.at));
    if (step_) repeat(press);
}

void Button::onHold(double interval, std::function<bool()> step)
{
    interval_ = interval;
    step_ = std::make_shared<std::function<bool()>>(std::move(step));
}

void Button::repeat(Press press)
{
    const auto once = [this] {
        const auto step = step_; // may be replaced while it runs
        refused_ = !enabled() || !(*step)();
        if (refused_) repetition_.cancel();
    };
    if (press == Press::began) {
        refused_ = false;
        repetition_.cancel();
        repetition_ = every(interval_, once);
    } else if (!held_) {
        // Sliding off ends here without a further step. Coming back sets held_ again but starts no
        // repetition: that takes a new press.
        repetition_.cancel();
        if (press == Press::ended && !refused_) once();
    }
}

void Button::drawAll(Painter& painter)
{
    if (!bright() && !dimmedPicture_.texture) painter.setLook(Look::grey);
    if (held_) {
        // A width of 200 leaves 200 * 0.05 / 2 = 5 on either side, which keeps the middle in
        // place.
        const float x = size().width * (1 - heldScale) / 2;
        const float y = size().height * (1 - heldScale) / 2;
        painter.enter({heldScale, 0, 0, heldScale, x, y}, 1);
    }
    Widget::drawAll(painter);
}

void Button::draw(Painter& painter)
{
    const Picture& picture = !bright() && dimmedPicture_.texture ? dimmedPicture_
                             : held_ && heldPicture_.texture     ? heldPicture_
                                                                 : normalPicture_;
    if (picture.area.width > 0) painter.picture(picture, picture.within(size()), tint());
    // The title stands in the middle of the face, above the button's lower edge.
    const Text& title = bright() ? title_ : dimmedTitle_;
    // A lower border of 20 and an upper one of 12 give a lip of 8, which lifts the title by 4.
    const float lip = std::max(0.f, picture.slices.bottom - picture.slices.top);
    title.draw(painter, {(size().width - title.size().width) / 2,
                         (size().height + lip - title.size().height) / 2});
}

} // namespace engine
