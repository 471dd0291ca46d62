#include "engine/Sprite.hpp"

#include "engine/Painter.hpp"

namespace engine {

Sprite::Sprite(Picture picture)
{
    setAnchor({0.5f, 0.5f});
    setPicture(std::move(picture));
}

void Sprite::setPicture(Picture picture)
{
    picture_ = std::move(picture);
    setSize(picture_.size());
}

std::shared_ptr<Node> Sprite::clone() const { return std::shared_ptr<Sprite>(new Sprite(*this)); }

void Sprite::draw(Painter& painter)
{
    const auto before = painter.state();
    if (additive_) painter.setBlend(Painter::Blend::additive);
    painter.picture(picture_, {0, 0, size().width, size().height}, tint());
    painter.leave(before);
}

ColorLayer::ColorLayer(Color color, Size size)
{
    setTint(color);
    setSize(size);
}

std::shared_ptr<Node> ColorLayer::clone() const
{
    return std::shared_ptr<ColorLayer>(new ColorLayer(*this));
}

void ColorLayer::draw(Painter& painter) { painter.fill({0, 0, size().width, size().height}, tint()); }

} // namespace engine
