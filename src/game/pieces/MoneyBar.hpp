#pragma once

#include "game/scenes/Screen.hpp"

#include <functional>

// What the player owns, at the top of a screen: coins, diamonds and energy. It watches the player's
// record by itself, and what changes runs up or down to its new amount.
class MoneyBar : public Screen
{
public:
    MoneyBar();

    // Where there is more of it; a button stands beside the amount then.
    void onAddCash(std::function<void()> handler) { showAdd("cash_add", std::move(handler)); }
    void onAddEnergy(std::function<void()> handler) { showAdd("energy_add", std::move(handler)); }

private:
    void showAdd(const char* button, std::function<void()> handler);
    void update();
    void write();

    int coin_;
    int cash_;
};
