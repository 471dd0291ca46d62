#pragma once

#include "game/lottery/LotteryPool.hpp"
#include "game/lottery/LotteryResult.hpp"
#include "game/scenes/Screen.hpp"

// The draws: one for coins and one for tickets.
class UILottery : public Screen
{
public:
    UILottery();

    // After the server has told how the draws stand.
    void _Enter();
    void exit() override;

private:
    void refresh(const Then<bool>& answered = {});
    void draw(bool forCoins, int times);
    void buyTickets();

    LotteryPool coins_;
    LotteryPool tickets_;
    LotteryResult result_;
    bool asking_ = false;
};
