#pragma once

#include "engine/Then.hpp"
#include "engine/Widget.hpp"

#include <string>

using namespace engine;

// A screen of the game over its layout file. Any screen can open any other, hide itself meanwhile
// and show itself again, so every screen has these three, with defaults that just do it.
class Screen : public Widget
{
public:
    explicit Screen(const std::string& layout);

    virtual void show() { setVisible(true); }
    virtual void hide() { setVisible(false); }
    virtual void exit();

    // Who hears of its exit: the screen that it was opened over. See openOver.
    void setOpener(Then<> back) { opener_ = std::move(back); }

protected:
    // Takes a widget out of the layout, for the screen to copy.
    template <class T>
    std::shared_ptr<T> takeTemplate(std::string_view name)
    {
        return std::static_pointer_cast<T>(get<T>(name).remove());
    }

private:
    Then<> opener_;
};
