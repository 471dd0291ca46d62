#pragma once

#include "game/scenes/Screen.hpp"

// Sells the day's challenges once more, to whoever has used them up.
class HeavenRushTowerQuickPurchase : public Screen
{
public:
    HeavenRushTowerQuickPurchase();

private:
    void buy();
};
