#pragma once

#include "engine/Actions.hpp"
#include "engine/Node.hpp"
#include "engine/Pictures.hpp"

#include <functional>
#include <vector>

namespace engine {

// A picture that stands somewhere and takes no touches.
class Sprite : public Node
{
public:
    explicit Sprite(Picture picture);

    const Picture& picture() const { return picture_; }
    void setPicture(Picture picture);
    // Adds its light to what is below: glows, sparks.
    void setBlendAdditive(bool additive) { additive_ = additive; }

protected:
    Sprite(const Sprite&) = default;
    std::shared_ptr<Node> clone() const override;
    void draw(Painter& painter) override;

private:
    Picture picture_;
    bool additive_ = false;
};

// The pictures of an animation, which lie side by side in one texture, row by row.
std::vector<Picture> cut(const Picture& sheet, Size each, int count);
// Shows one picture after the other, on a sprite or an image, and ends on the last.
TweenAction showPictures(double secondsEach, std::vector<Picture> pictures);

// Lines and shapes that are drawn afresh in every frame.
class Drawing : public Node
{
public:
    explicit Drawing(std::function<void(Painter&)> paint) : paint_(std::move(paint)) {}

protected:
    void draw(Painter& painter) override { paint_(painter); }

private:
    std::function<void(Painter&)> paint_;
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
