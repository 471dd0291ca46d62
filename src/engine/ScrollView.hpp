#pragma once

#include "engine/Widget.hpp"

#include <functional>
#include <vector>

namespace engine {

// A window onto something larger that a finger moves. What is added to it goes into its inner
// container. A drag that began on something inside becomes a scroll after a short way, and takes
// the press away from it. Let go, the content runs on, slows down and comes back from beyond its
// edges.
class ScrollView : public Widget
{
public:
    enum class Direction
    {
        vertical,
        horizontal,
        both
    };

    explicit ScrollView(Direction direction = Direction::vertical, Size size = {});

    Direction direction() const { return direction_; }
    void setSize(Size size) override;

    // What there is to scroll over, never less than the view. Its top and its left edge stay in
    // place when it grows.
    Size innerSize() const { return inner_->size(); }
    void setInnerSize(Size size);

    // Where the inner container stands. Upwards it is -(inner - view) when the view shows the top
    // and 0 at the end; sideways 0 at the beginning and -(inner - view) at the end.
    Vec2 offset() const { return offset_; }
    virtual void setOffset(Vec2 offset);
    void scrollTo(Vec2 offset, double seconds = 0.3);
    // The offset that brings a child into view with as little movement as possible.
    Vec2 offsetToShow(const Node& child) const { return offsetToShow(child.bounds()); }

    // After every change of the offset, by a finger or by code.
    void onScroll(std::function<void()> handler) { scrolled_ = std::move(handler); }

    // Whether a finger drags it or it moves on its own.
    bool moving() const { return dragged_ || motion_.active(); }

    // Switching touches off (setTouchEnabled) leaves all scrolling to code.
    bool takesOver(const Touch& touch) override;
    bool roll(Vec2 way) override;
    bool lets(Vec2 screen) const override;

protected:
    ScrollView(const ScrollView& other);
    std::shared_ptr<Node> clone() const override;
    void onTouch(Press press, const Touch& touch) override;
    void drawAll(Painter& painter) override;

    // Puts the content where the offset says.
    virtual void place(Vec2 offset) { inner_->setPosition(offset); }
    // The finger was lifted while the content moved this fast, in pixels per second.
    virtual void letGo(Vec2 velocity);
    // Nothing moves any more, after a finger's scroll or one by code.
    virtual void cameToRest() {}

    Vec2 offsetToShow(const Rect& area) const; // of the inner container
    // The furthest offset; the other end is always 0.
    Vec2 limit() const;
    Vec2 within(Vec2 offset) const;
    void move(Vec2 offset);
    // Goes to a place that may itself move on the way there.
    void rideTo(std::function<Vec2()> place, double seconds);
    void halt();
    bool dragged() const { return dragged_; }
    bool isTap() const override { return tapped_; }

private:
    struct Sample
    {
        double time;
        Vec2 offset;
    };
    void resize(Size view, Size inner);
    bool goesFarEnough(const Touch& touch) const;
    Vec2 along(Vec2 way) const;
    void drag(const Touch& touch);
    Vec2 velocity() const;
    void glide(double elapsed);

    Direction direction_;
    Widget* inner_;
    Vec2 offset_;
    Vec2 aim_; // of a scroll by code or by the wheel
    Handler<> scrolled_;

    bool dragged_ = false;
    bool stopped_ = false;        // the touch halted the content in the middle of a movement
    bool tapped_ = false;         // the touch neither moved the content nor stopped it
    std::vector<Sample> samples_; // of the last moments of a drag
    TimerHandle motion_;
    Vec2 speed_;
};

} // namespace engine
