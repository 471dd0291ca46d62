#pragma once

#include "engine/Widget.hpp"

#include <functional>
#include <string>
#include <vector>

// A row of buttons of which one is chosen and bright. A member of the panel that it belongs to.
class Tabs
{
public:
    // `chosen` hears the number of each tab that is chosen by a tap, from 0 on, and not of a tap on
    // the one that is chosen already.
    Tabs(engine::Widget& panel, const std::vector<std::string>& buttons,
         std::function<void(int tab)> chosen);

    // Only lights it up.
    void show(int tab);
    // As if the player had tapped it.
    void choose(int tab);
    int current() const { return current_; }

private:
    std::vector<engine::Widget*> buttons_;
    std::function<void(int tab)> chosen_;
    int current_ = -1;
};
