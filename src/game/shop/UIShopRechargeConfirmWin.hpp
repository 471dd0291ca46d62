#pragma once

#include "game/scenes/Screen.hpp"

#include <functional>

// Asks whether the player wants to buy diamonds. What a yes does, and whether the question goes
// then, is up to the one who asks.
class UIShopRechargeConfirmWin : public Screen
{
public:
    enum class Reason
    {
        vipLevel = 1,
        diamonds = 2,
        vipReward = 3
    };
    UIShopRechargeConfirmWin(const std::string& question, Reason reason,
                             std::function<void()> doBack);
};

// Opens the screen that sells diamonds, in builds that sell any.
void openRecharge(Screen& opener);
