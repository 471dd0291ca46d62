#pragma once

#include "engine/Pictures.hpp"
#include "engine/Widget.hpp"

namespace engine {

// A picture on a screen. One with slices fills any size and keeps its corners; any other keeps its
// proportions, unless it is to be stretched. Touches go through it.
class Image : public Widget
{
public:
    explicit Image(Picture picture = {});

    const Picture& picture() const { return picture_; }
    // Takes the picture's size, unless a size was given.
    void setPicture(Picture picture);
    void setSize(Size size) override;
    bool stretched() const { return stretched_; }
    void setStretched(bool stretched) { stretched_ = stretched; }

protected:
    Image(const Image&) = default;
    std::shared_ptr<Node> clone() const override;
    void draw(Painter& painter) override;

private:
    Picture picture_;
    bool sized_ = false;
    bool stretched_ = false;
};

} // namespace engine
