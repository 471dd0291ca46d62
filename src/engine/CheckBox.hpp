/*
 * Declares a widget that holds a ticked state with a picture for each value, and a handler that
 * hears of changes made by touch.
 */
#pragma once

#include "engine/Pictures.hpp"
#include "engine/Widget.hpp"

#include <functional>

namespace engine {

// A box that a tap ticks and unticks.
class CheckBox : public Widget
{
public:
    CheckBox(Picture empty, Picture ticked);

    bool ticked() const { return ticked_; }
    void setTicked(bool ticked) { ticked_ = ticked; } // without an event
    // There is one handler: a new one replaces the last. It is called after the state has changed.
    void onChange(std::function<void(bool ticked)> handler) { changed_ = std::move(handler); }

protected:
    CheckBox(const CheckBox& other);
    std::shared_ptr<Node> clone() const override;
    void onTouch(Press press, const Touch& touch) override;
    void draw(Painter& painter) override;

private:
    Picture emptyPicture_;
    Picture tickedPicture_;
    bool ticked_ = false;
    Handler<bool> changed_;
};

} // namespace engine
