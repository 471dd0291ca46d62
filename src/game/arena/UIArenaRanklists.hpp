#pragma once

#include "game/scenes/Screen.hpp"

class arenaPlayerPB;

// The best of the arena, with what their places earn and whom they fight with.
class UIArenaRanklists : public Screen
{
public:
    UIArenaRanklists();

    void update();

private:
    const arenaPlayerPB& playerAt(int index) const;
    void fillRow(Widget& row, const arenaPlayerPB& player);
    void showReward(Widget& row, int rank);
    void showLineup(Widget& row, const arenaPlayerPB& player);

    std::shared_ptr<Widget> row_;
};
