/*
 * Turns the raw touches on a node into presses. Each constructor registers one listener through
 * `attach`, which leads every event into `press`. From there it goes to the widget's own
 * `onTouch`, to the widgets above, to the press handler and, for a finished tap, to the tap
 * handler.
 */
#include "engine/Widget.hpp"

#include "engine/Painter.hpp"

namespace engine {

Widget::Widget()
{
    attach();
}

// The handlers are not copied, so a clone starts without any. It needs a listener of its own,
// because the lambdas capture `this`.
Widget::Widget(const Widget& other)
    : Node(other),
      enabled_(other.enabled_),
      touchEnabled_(other.touchEnabled_),
      bright_(other.bright_),
      look_(other.look_),
      source_(other.source_)
{
    attach();
}

std::shared_ptr<Node> Widget::clone() const
{
    return std::shared_ptr<Widget>(new Widget(*this));
}

// Must run before any other listener is added: `Touches` recognises a press by its being the
// widget's first listener.
void Widget::attach()
{
    const auto hear = [this](Press what) {
        return [this, what](const Touch& touch) { press(what, touch); };
    };
    listen({.began =
                [this](const Touch& touch) {
                    // Only `touchEnabled_` counts here; a widget that is not enabled still
                    // swallows the touch, and `press` then keeps it quiet.
                    if (!takes(touch.at)) return Claim::no;
                    press(Press::began, touch);
                    return Claim::swallow;
                },
            .moved = hear(Press::moved),
            .ended =
                [this](const Touch& touch) {
                    press(covers(touch.at) ? Press::ended : Press::cancelled, touch);
                },
            .cancelled = hear(Press::cancelled)});
}

bool Widget::takes(Vec2 screen) const
{
    return touchEnabled_ && covers(screen);
}

void Widget::press(Press press, const Touch& touch)
{
    const bool ends = press == Press::ended || press == Press::cancelled;
    if (press == Press::began) ignored_ = !enabled_;
    // Remembers the state before this event. If the widget is switched off while held, the next
    // move finds false here and goes out as `cancelled`; while it stays off, later events find
    // true and return.
    const bool ignored = ignored_;
    // One that is switched off while it is held is let go, once.
    ignored_ = !ends && !enabled_;
    if (ignored) return;
    if (!enabled_) press = Press::cancelled;
    onTouch(press, touch);
    for (Node* above = parent(); above; above = above->parent())
        if (auto* const widget = dynamic_cast<Widget*>(above))
            widget->hearBelow(*this, press, touch);
    pressed_(press, touch);
    if (press == Press::ended && isTap()) tapped_();
}

void Widget::drawAll(Painter& painter)
{
    // Plain sets nothing rather than resetting, so it does not override a look set further up.
    if (look_ != Look::plain) painter.setLook(look_);
    Node::drawAll(painter);
}

} // namespace engine
