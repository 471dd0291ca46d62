#pragma once

#include "game/pieces/Countdown.hpp"
#include "game/pieces/NumberChooser.hpp"
#include "game/scenes/Screen.hpp"

#include <functional>

// One of the two draws, for coins or for tickets: what can be won, how often to draw and for how
// much. Now and then a draw is free.
class LotteryPool
{
public:
    // What the player wants: a number of draws, or a free one.
    static constexpr int free = 0;
    using Draw = std::function<void(bool forCoins, int times)>;

    // A copy of the fragment "lottery_pool" on the screen. When a free draw has come, the server is
    // asked to say so.
    LotteryPool(Screen& screen, const char* panel, bool forCoins, Draw draw, Countdown::Ask ask);

    // Shows what the server has told last.
    void update();

private:
    void showPrizes();
    void showCost();
    void showFreeTime(int left);
    void press();

    Screen& screen_;
    engine::Widget& panel_;
    const bool forCoins_;
    Draw draw_;
    NumberChooser count_;
    Countdown freeTime_;
};
