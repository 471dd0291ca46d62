#pragma once

#include "engine/Node.hpp"
#include "engine/Pictures.hpp"

namespace engine {

// A picture that stands somewhere and takes no touches.
class Sprite : public Node
{
public:
    explicit Sprite(Picture picture);

    const Picture& picture() const { return picture_; }
    void setPicture(Picture picture);
    void setBlendAdditive(bool additive) { additive_ = additive; }

protected:
    Sprite(const Sprite&) = default;
    std::shared_ptr<Node> clone() const override;
    void draw(Painter& painter) override;

private:
    Picture picture_;
    bool additive_ = false;
};

// A plain colour over a rectangle: veils, flashes, lines.
class ColorLayer : public Node
{
public:
    ColorLayer(Color color, Size size);

protected:
    ColorLayer(const ColorLayer&) = default;
    std::shared_ptr<Node> clone() const override;
    void draw(Painter& painter) override;
};

} // namespace engine
