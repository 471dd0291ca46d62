#pragma once

#include "game/scenes/Screen.hpp"

struct Errand;

// What each VIP level grants, a page for each, and how far it is to the next.
class UIVip : public Screen
{
public:
    UIVip();

    // The player may have recharged meanwhile.
    void show() override;

private:
    void updateInfo();
    void updatePage(int level);
    void turn(int way);
    void swipe(Press press, const Touch& touch);

    int nowPageNumber_ = 1;
};

void openVip(Screen& opener, const Errand& errand);
