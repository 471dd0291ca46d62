#pragma once

#include "engine/Handler.hpp"
#include "engine/Node.hpp"
#include "engine/Texture.hpp"
#include "engine/Touch.hpp"

#include <functional>
#include <string>

namespace engine {

// What a widget hears of a touch. It ended if the finger was lifted over the widget; anything else
// that takes the touch away cancels it.
enum class Press
{
    began,
    moved,
    ended,
    cancelled
};

// What screens are built of. Any widget can be made touchable; one that is takes the touches on it,
// with or without a handler, so that nothing below it is pressed by accident.
class Widget : public Node
{
public:
    using PressHandler = std::function<void(Press, const Touch&)>;

    Widget();

    // A press acts when it ends, unless a screen listens for all of it.
    void onTap(std::function<void()> handler) { tapped_ = std::move(handler); }
    void onPress(PressHandler handler) { pressed_ = std::move(handler); }

    // Three switches: one that is not enabled takes touches but does not act, one that is not
    // touch-enabled lets them through, and brightness is only a look.
    bool enabled() const { return enabled_; }
    void setEnabled(bool enabled) { enabled_ = enabled; }
    bool touchEnabled() const { return touchEnabled_; }
    void setTouchEnabled(bool enabled) { touchEnabled_ = enabled; }
    bool bright() const { return bright_; }
    void setBright(bool bright) { bright_ = bright; }

    // Draws the widget and all below it in grey or as a dark shape.
    Look look() const { return look_; }
    void setLook(Look look) { look_ = look; }

    // Whether it would take a touch at this point of the screen.
    bool takes(Vec2 screen) const;
    // Whether a touch that moves belongs to this widget from now on, be it one that began on
    // something inside (a scroll that starts) or its own, which no scroll may take then (a handle
    // that is drawn).
    virtual bool takesOver(const Touch&) { return false; }

    // The mouse's wheel was turned over it or something in it. Tells whether it moved.
    virtual bool roll(Vec2 /*way*/) { return false; }

    // Puts the children in their places, for widgets that do so themselves.
    virtual void arrange() {}

    // The layout file it comes from, for messages.
    const std::string& source() const { return source_; }
    void setSource(std::string source) { source_ = std::move(source); }

protected:
    Widget(const Widget& other);
    std::shared_ptr<Node> clone() const override;
    void drawAll(Painter& painter) override;

    // What the kind of widget itself does with a touch, before the screen hears of it.
    virtual void onTouch(Press, const Touch&) {}
    // Whether a touch that was lifted over the widget is a tap.
    virtual bool isTap() const { return true; }
    // A widget somewhere below was touched; comes before that widget's own handlers.
    virtual void hearBelow(Widget&, Press, const Touch&) {}

private:
    void attach();
    void press(Press press, const Touch& touch);

    Handler<> tapped_;
    Handler<Press, const Touch&> pressed_;
    bool enabled_ = true;
    bool ignored_ = false; // the touch that is on it now
    bool touchEnabled_ = false;
    bool bright_ = true;
    Look look_ = Look::plain;
    std::string source_;
};

} // namespace engine
