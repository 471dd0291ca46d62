/*
 * A tap goes through choose(), which drops a repeat, lights the button by show() and then calls
 * chosen_, so that the handler already finds the new number in current().
 */
#include "game/pieces/Tabs.hpp"

#include <iterator>

Tabs::Tabs(engine::Widget& panel, const std::vector<std::string>& buttons,
           std::function<void(int tab)> chosen)
    : chosen_(std::move(chosen))
{
    for (const std::string& name : buttons) {
        const int tab = static_cast<int>(buttons_.size());
        auto& button = panel.get<engine::Widget>(name);
        // Holds this, so the Tabs must stay at its address while the buttons can be tapped.
        button.onTap([this, tab] { choose(tab); });
        button.setBright(false);
        buttons_.push_back(&button);
    }
}

void Tabs::show(int tab)
{
    current_ = tab;
    for (int i = 0; i < std::ssize(buttons_); ++i)
        buttons_[static_cast<std::size_t>(i)]->setBright(i == tab);
}

void Tabs::choose(int tab)
{
    if (tab == current_) return;
    show(tab);
    chosen_(tab);
}
