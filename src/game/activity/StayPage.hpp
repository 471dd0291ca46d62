#pragma once

#include "game/activity/ActivityPage.hpp"
#include "game/pieces/Countdown.hpp"

// What is given for staying and for growing up: four gifts a day, one after the other, and one for
// every tenth level. Gift codes are typed in from here, too.
class StayPage : public ActivityPage
{
public:
    StayPage(UIFtue& panel, engine::Widget& page);

    void updateLayer(std::function<void()> reveal) override;
    bool waits() const override;

private:
    enum class State
    {
        locked,
        claimable,
        claimed,
        countingDown
    };

    void initOnline();
    void showOnline();
    void countDown(int left);
    void setStates(std::size_t gift, State state);

    void initCj();
    void initCjLine(engine::Widget& line, int tier);

    std::size_t current_ = 0; // of the gifts for staying
    bool shown_ = false;
    Countdown onlineTime_;
};
