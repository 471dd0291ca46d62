/*
 * Draws a picture within its widget's bounds, and takes the picture's size until setSize has fixed
 * another.
 */
#include "engine/Image.hpp"

#include "engine/Painter.hpp"

namespace engine {

Image::Image(Picture picture)
{
    setAnchor({0.5f, 0.5f});
    setPicture(std::move(picture));
}

std::shared_ptr<Node> Image::clone() const { return std::shared_ptr<Image>(new Image(*this)); }

void Image::setPicture(Picture picture)
{
    picture_ = std::move(picture);
    // Calls the base directly: the override would set sized_, and later pictures could no longer
    // change the size.
    if (!sized_) Widget::setSize(picture_.size());
}

void Image::setSize(Size size)
{
    sized_ = true;
    Widget::setSize(size);
}

void Image::draw(Painter& painter)
{
    if (picture_.area.width <= 0) return;
    const Rect whole{0, 0, size().width, size().height};
    painter.picture(picture_, stretched_ ? whole : picture_.within(size()), tint());
}

} // namespace engine
