#pragma once

#include "game/goddess/GoddessPieces.hpp"
#include "game/scenes/Screen.hpp"

// Wakes a goddess a little more, for toys. Diamonds buy those that are missing.
class UIGoddessWake : public Screen
{
public:
    explicit UIGoddessWake(int type);

    void show() override;

private:
    void updateWake();
    void showHighest();
    void wake();
    void askToBuy();
    const define::Goddess* next() const; // at her next level, if there is one

    const int type_;
    GoddessShelf toys_;
    int buy_cash = 0;
};
