#pragma once

#include "engine/Actions.hpp"
#include "engine/Pictures.hpp"
#include "engine/Widget.hpp"

namespace engine {

// Shows how much of something there is, by how much of its picture is seen. A picture with slices
// keeps its round ends; any other is cut off.
class ProgressBar : public Widget
{
public:
    enum class Grow
    {
        right,
        left,
        up,
        down
    };

    explicit ProgressBar(Picture picture, Grow grow = Grow::right);

    float percent() const { return percent_; }
    void setPercent(float percent); // kept between 0 and 100
    void setPercent(double part, double whole)
    {
        setPercent(static_cast<float>(100 * part / whole));
    }

    const Picture& picture() const { return picture_; }
    void setPicture(Picture picture) { picture_ = std::move(picture); }

protected:
    ProgressBar(const ProgressBar&) = default;
    std::shared_ptr<Node> clone() const override;
    void draw(Painter& painter) override;

private:
    Picture picture_;
    Grow grow_;
    float percent_ = 100;
};

// Drives a progress bar to a percentage, from where it stands or from another one.
TweenAction progressTo(double seconds, float percent);
TweenAction progressFromTo(double seconds, float from, float to);

} // namespace engine
