#pragma once

#include "game/activity/ActivityPage.hpp"

// What comes with a player's first recharge, of whatever size. It is more in his first week.
class FirstRechargePage : public ActivityPage
{
public:
    FirstRechargePage(UIFtue& panel, engine::Widget& page);

    void updateLayer(std::function<void()> reveal) override;

private:
    void showDay(int day);
    void receive();
};

// The small pack, which everybody can buy once.
class SmallPackPage : public ActivityPage
{
public:
    SmallPackPage(UIFtue& panel, engine::Widget& page);

private:
    void buy();
};

// What the shop has for newcomers. No tab leads there now.
void initXs(UIFtue& panel, engine::Widget& page);
