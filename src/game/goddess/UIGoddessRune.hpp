#pragma once

#include "game/scenes/Screen.hpp"

#include <string>

// The runes that a goddess wears. The more awake she is, the more of her six slots are open.
class UIGoddessRune : public Screen
{
public:
    explicit UIGoddessRune(int type);

    void updateRune();
    void show() override;

private:
    void showWorn(Widget& slot, const std::string& sid);
    void openWorn(const std::string& sid);

    const int type_;
};
