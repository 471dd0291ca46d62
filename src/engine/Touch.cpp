/*
 * Follows each touch from its beginning to its end and decides who hears of it. `began` asks the
 * fixed listeners and then the scene's tree, and stores those that claim the touch as its holders
 * in `held_`; later events go to these holders alone. In between, `letScrollsTakeOver` can replace
 * a holder and `settle` can drop one. Handlers may call back into this class or change the scene,
 * so the code works on copies of its lists and takes a finished touch out before telling anybody.
 */
#include "engine/Touch.hpp"

#include "engine/Loop.hpp"
#include "engine/TakeOut.hpp"
#include "engine/Widget.hpp"

#include <algorithm>

namespace engine {

void Touches::listenFirst(const Node* owner, int priority, TouchListener listener)
{
    // `upper_bound` puts a newcomer behind those of equal priority: a second 5 added to 1, 5, 9
    // lands between 5 and 9.
    const auto place =
        std::upper_bound(fixed_.begin(), fixed_.end(), priority,
                         [](int p, const Fixed& fixed) { return p < fixed.priority; });
    // Without an owner `forever_` lends its life, so the same expiry check serves both kinds.
    fixed_.insert(place, {priority, owner, owner ? owner->life() : forever_,
                          std::make_shared<TouchListener>(std::move(listener))});
}

std::shared_ptr<Touches::Held> Touches::held(int finger) const
{
    for (const auto& held : held_)
        if (held->touch.finger == finger) return held;
    return nullptr;
}

// The touch is over: whatever its holders do now, they hear of it no more.
std::shared_ptr<Touches::Held> Touches::take(int finger)
{
    const auto taken = held(finger);
    std::erase(held_, taken);
    return taken;
}

void Touches::call(const Holder& holder, std::function<void(const Touch&)> TouchListener::*what,
                   const Touch& touch)
{
    // The shared pointer keeps only the listener alive, not the objects its functions refer to;
    // that is what `life` is asked for.
    if (holder.life.expired()) return;
    const auto& function = (*holder.listener).*what;
    if (function) guard([&] { function(touch); });
}

void Touches::began(int finger, Vec2 at)
{
    // `held` returns the first match, so an old touch left under the same finger would hide the
    // new one.
    cancelled(finger);
    const auto held = std::make_shared<Held>(Held{{finger, at, at, at}, {}});
    // Entered before anybody is asked and kept even if nobody claims it: `rolled` relies on this
    // to ignore the wheel while a finger is down.
    held_.push_back(held);
    std::erase_if(fixed_, [](const Fixed& fixed) { return fixed.life.expired(); });
    const std::vector<Fixed> first = fixed_;
    for (const Fixed& fixed : first) {
        // Expiry is asked again, and before the owner is used, since a listener earlier in this
        // loop may have ended that owner.
        if (fixed.life.expired() || (fixed.owner && !fixed.owner->running())) continue;
        if (offerTo({fixed.listener, nullptr, fixed.life}, *held)) return;
    }
    if (Scene* const scene = loop().scenes.current()) offer(*scene, *held);
}

// Returns whether the touch was swallowed.
bool Touches::offerTo(const Holder& one, Held& held)
{
    Claim claim = Claim::no;
    if (one.listener->began) guard([&] { claim = one.listener->began(held.touch); });
    if (claim != Claim::no) held.holders.push_back(one);
    return claim == Claim::swallow;
}

bool Touches::offer(Node& node, Held& held)
{
    if (!node.visible()) return false;
    const Vec2 at = held.touch.at;
    // Handlers may change the tree under our feet.
    const std::vector<std::shared_ptr<Node>> children =
        node.lets(at) ? node.children() : std::vector<std::shared_ptr<Node>>{};
    // Goes from the top down: children of order 0 and above from last to first, then the node
    // itself, then those of negative order. Orders -1, 0, 2 are asked as 2, 0, node, -1. This
    // needs the children sorted by order.
    std::size_t i = children.size();
    for (; i > 0 && children[i - 1]->order() >= 0; --i)
        if (offer(*children[i - 1], held)) return true;
    const auto listeners = node.listeners();
    for (const auto& listener : listeners)
        if (offerTo({listener, &node, node.life()}, held)) return true;
    for (; i > 0; --i)
        if (offer(*children[i - 1], held)) return true;
    return false;
}

void Touches::moved(int finger, Vec2 at)
{
    const auto held = this->held(finger);
    if (!held) return;
    held->touch.previous = held->touch.at;
    held->touch.at = at;
    // Comes before the holders are copied, so a scroll that takes over already receives this move.
    letScrollsTakeOver(*held);
    const std::vector<Holder> holders = held->holders;
    const Touch touch = held->touch;
    for (const Holder& holder : holders) call(holder, &TouchListener::moved, touch);
}

// Only presses are taken over: a listener of one's own follows its touch to the end.
void Touches::letScrollsTakeOver(Held& held)
{
    for (Holder& holder : held.holders) {
        if (holder.life.expired()) continue;
        const auto* const pressed = dynamic_cast<Widget*>(holder.node);
        // The front listener is the one `Widget::attach` registers. Any other listener on a widget
        // is thus left alone.
        if (!pressed || pressed->listeners().front() != holder.listener) continue;
        for (Node* node = holder.node; node; node = node->parent()) {
            Widget* const widget = dynamic_cast<Widget*>(node);
            if (!widget || !widget->takesOver(held.touch)) continue;
            // The climb starts at the pressed widget itself, so one that claims its own touch
            // stops it before a scroll view further up is asked.
            if (widget == pressed) break;
            // The holder is replaced before the old one is told. The new one gets no `began`; the
            // moves simply go to it from now on.
            const Holder before =
                std::exchange(holder, {widget->listeners().front(), widget, widget->life()});
            call(before, &TouchListener::cancelled, held.touch);
            break;
        }
    }
}

void Touches::ended(int finger, Vec2 at)
{
    // A holder that was hidden or covered since the last event must hear `cancelled` here, not
    // `ended`.
    settle();
    if (const auto held = take(finger)) {
        held->touch.at = at;
        for (const Holder& holder : held->holders) call(holder, &TouchListener::ended, held->touch);
    }
    // Runs even if the finger was not held, but not after `cancelled`. Copied because an observer
    // may add another.
    const auto observers = observers_;
    for (const auto& observer : observers) guard(observer);
}

void Touches::cancelled(int finger)
{
    const auto held = take(finger);
    if (!held) return;
    for (const Holder& holder : held->holders) call(holder, &TouchListener::cancelled, held->touch);
}

// Reads the front anew each time, as handlers may change `held_` meanwhile; `cancelled` takes the
// touch out first, so the loop moves on.
void Touches::cancelAll()
{
    while (!held_.empty()) cancelled(held_.front()->touch.finger);
}

// The topmost widget that would take a touch at this point now.
static Widget* topmostWidget(Node& node, Vec2 at)
{
    if (!node.visible()) return nullptr;
    const auto& children = node.children();
    // Same order as in `offer`, which has to stay in step with it. Where the node does not let the
    // point through, `i` is 0 and both loops over the children are skipped.
    std::size_t i = node.lets(at) ? children.size() : 0;
    for (; i > 0 && children[i - 1]->order() >= 0; --i)
        if (Widget* const found = topmostWidget(*children[i - 1], at)) return found;
    if (auto* const widget = dynamic_cast<Widget*>(&node); widget && widget->takes(at))
        return widget;
    for (; i > 0; --i)
        if (Widget* const found = topmostWidget(*children[i - 1], at)) return found;
    return nullptr;
}

void Touches::rolled(Vec2 at, Vec2 way)
{
    Scene* const scene = loop().scenes.current();
    if (!scene || !held_.empty()) return;
    // A widget that could not move passes the wheel on to the next one above it.
    for (Node* node = topmostWidget(*scene, at); node; node = node->parent())
        if (auto* const widget = dynamic_cast<Widget*>(node); widget && widget->roll(way)) return;
}

bool Touches::stillThere(const Holder& holder, const Touch& touch)
{
    if (!holder.node) return true;
    if (holder.life.expired() || !holder.node->running() || !holder.node->shown()) return false;
    // Covered: where the touch began, something that came later now lies on top. A widget that has
    // moved away from there cannot tell.
    const auto* const widget = dynamic_cast<const Widget*>(holder.node);
    if (!widget || !widget->takes(touch.start)) return true;
    const Widget* const top = topmostWidget(*loop().scenes.current(), touch.start);
    // Being on top includes having the topmost widget inside oneself. If a dialog opens over a
    // held button, the climb from the dialog's widget never meets the button, and the touch is
    // taken back.
    for (const Node* node = top; node; node = node->parent())
        if (node == widget) return true;
    return !top;
}

void Touches::settle()
{
    for (const auto& held : std::vector(held_)) {
        // Holders are removed before they are told. The touch itself stays in `held_`, even with
        // no holder left, until it ends or is cancelled.
        const auto gone = takeOut(
            held->holders, [&](const Holder& holder) { return !stillThere(holder, held->touch); });
        for (const Holder& holder : gone) call(holder, &TouchListener::cancelled, held->touch);
    }
}

} // namespace engine
