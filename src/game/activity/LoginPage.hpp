#pragma once

#include "game/activity/ActivityPage.hpp"

#include <array>

namespace engine {
class Button;
}

// What is given for coming: every day of a week, for the days of a month, and every day to VIPs.
class LoginPage : public ActivityPage
{
public:
    LoginPage(UIFtue& panel, engine::Widget& page);

    bool waits() const override;

private:
    enum class State
    {
        locked,
        claimable,
        claimed
    };

    void setRewardList();
    void setRewardListStates(int day, bool waits);
    void setStates(int day, State state);
    void claimDay(int day);

    void setLJReward();
    engine::Button& boxButton(std::size_t box) const;
    void setBoxStates(std::size_t box, State state);
    void pressBox(std::size_t box);

    void setVIPUI();
    void showVipBox();
    void showVipTip();
    void claimVip();

    std::array<State, 3> boxes_{};
};
