#pragma once

#include "engine/Then.hpp"
#include "engine/Widget.hpp"

#include <functional>
#include <memory>
#include <string>

using namespace engine;

// A screen of the game over its layout file. Any screen can open any other (see openOver), hide
// itself meanwhile and show itself again, so every screen has these with defaults that just do it.
class Screen : public Widget
{
public:
    explicit Screen(const std::string& layout);

    virtual void show() { setVisible(true); }
    virtual void hide() { setVisible(false); }

    // "Back": closes this screen and shows the one that it was opened over. Whoever has something
    // to do first (save, give back, ask) does it here and calls Screen::exit after it, at once or
    // when the answer comes. Whoever can't close after all calls stay().
    virtual void exit();
    // "Close": closes one screen after the other, down to the city or the map.
    void exitAll() { exitDownTo(Ground::map); }

    // Where closing ends. The map is left only by its own button, or on the way to the city.
    enum class Ground
    {
        none,
        map,
        city
    };
    virtual Ground ground() const { return Ground::none; }
    // Whether somebody on it speaks to the player, who should read nothing else.
    virtual bool isTalking() const { return false; }
    // `there` is called once that ground is shown.
    void exitDownTo(Ground ground, std::function<void()> there = {});

    // The screen that this one was opened over, while it is there.
    Screen* opener() const { return openerLife_.expired() ? nullptr : opener_; }
    void setOpener(Screen& opener, bool hidden);

protected:
    // Without a layout, for those that build themselves.
    Screen() = default;

    void stay() { next_ = {}; }

    // Takes a widget out of the layout, for the screen to copy.
    template <class T>
    std::shared_ptr<T> takeTemplate(std::string_view name)
    {
        return std::static_pointer_cast<T>(get<T>(name).remove());
    }

private:
    Screen* opener_ = nullptr;
    std::weak_ptr<const void> openerLife_;
    bool openerHidden_ = false;
    std::function<void(Screen* opener)> next_; // what else is to be closed
};
