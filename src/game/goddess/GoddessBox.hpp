#pragma once

#include "game/goddess/GoddessPieces.hpp"
#include "game/scenes/Screen.hpp"

#include <functional>
#include <string>
#include <vector>

// A box over the goddesses' screens: what something takes or gives, and the button that does it.
// What that is, each kind says for itself. It opens beside its opener, which stays in view and
// hears through the callback that it was done.
class GoddessBox : public Screen
{
public:
    void setCallback(Then<> done) { done_ = std::move(done); }

protected:
    explicit GoddessBox(const char* title);

    struct Thing
    {
        std::string icon;
        std::string name;
        std::string count;
        int stars = 0;
        std::function<void()> onTap = {};
    };
    void showThings(const std::vector<Thing>& things);
    void say(const std::string& what, const std::string& question);
    // In place of the button's word.
    void showPrice(int price, const char* icon);
    void onConfirm(std::function<void()> act);
    // For the answer to what the button asked for.
    Then<bool> answer();

private:
    GoddessShelf shelf_;
    Then<> done_;
};
