/*
 * Flips the tick when a press ends, reports the new state and draws one of two pictures by it,
 * stretched to the size taken from the empty one.
 */
#include "engine/CheckBox.hpp"

#include "engine/Painter.hpp"

namespace engine {

CheckBox::CheckBox(Picture empty, Picture ticked)
    : emptyPicture_(std::move(empty)),
      tickedPicture_(std::move(ticked))
{
    setAnchor({0.5f, 0.5f});
    setTouchEnabled(true);
    setSize(emptyPicture_.size());
}

// The handler is not copied, so a copy reports to nobody until it gets its own.
CheckBox::CheckBox(const CheckBox& other)
    : Widget(other),
      emptyPicture_(other.emptyPicture_),
      tickedPicture_(other.tickedPicture_),
      ticked_(other.ticked_)
{}

std::shared_ptr<Node> CheckBox::clone() const
{
    return std::shared_ptr<CheckBox>(new CheckBox(*this));
}

void CheckBox::onTouch(Press press, const Touch&)
{
    if (press != Press::ended) return;
    ticked_ = !ticked_;
    changed_(ticked_);
}

void CheckBox::draw(Painter& painter)
{
    painter.picture(ticked_ ? tickedPicture_ : emptyPicture_, {0, 0, size().width, size().height},
                    tint());
}

} // namespace engine
