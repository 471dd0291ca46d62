#pragma once

#include "game/scenes/Screen.hpp"

#include <optional>

class TroupeDetail;

// Whom to fight on the tower's ladder: three to choose from, and what it would bring or cost.
class HeavenRushTowerMatch : public Screen
{
public:
    HeavenRushTowerMatch();

    // Shows whom there is to choose from. Nobody is chosen then.
    void updateDefendersInfo();

private:
    void updateAttackerInfo();
    void choose(int slot);
    void showWorth(const std::string& win, const std::string& loss);
    void changeOpponents();
    void startFight();

    std::optional<int> opponent_list_info_index; // who is chosen
    TroupeDetail& troupe_;
};

void openTowerMatch(Screen& opener);
