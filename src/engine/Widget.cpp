#include "engine/Widget.hpp"

#include "engine/Painter.hpp"

namespace engine {

Widget::Widget() { attach(); }

Widget::Widget(const Widget& other)
    : Node(other), enabled_(other.enabled_), touchEnabled_(other.touchEnabled_), bright_(other.bright_),
      look_(other.look_), source_(other.source_)
{
    attach();
}

std::shared_ptr<Node> Widget::clone() const { return std::shared_ptr<Widget>(new Widget(*this)); }

void Widget::attach()
{
    const auto hear = [this](Press what) { return [this, what](const Touch& touch) { press(what, touch); }; };
    listen({.began =
                [this](const Touch& touch) {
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

bool Widget::takes(Vec2 screen) const { return touchEnabled_ && covers(screen); }

void Widget::press(Press press, const Touch& touch)
{
    if (!enabled_) return;
    onTouch(press, touch);
    // Handlers may replace themselves while they run.
    if (const PressHandler handler = pressed_) handler(press, touch);
    if (press != Press::ended) return;
    if (const std::function<void()> handler = tapped_) handler();
}

void Widget::drawAll(Painter& painter)
{
    if (look_ != Look::plain) painter.setLook(look_);
    Node::drawAll(painter);
}

} // namespace engine
