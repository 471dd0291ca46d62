#pragma once

#include "HeavenGate.pb.h"
#include "game/pieces/Countdown.hpp"
#include "game/pieces/NewDay.hpp"
#include "game/pieces/Tabs.hpp"
#include "game/scenes/Screen.hpp"

struct Errand;

// Where a player who has a camp gets ready for its battle: what is left of gate and tower, how he
// stands among all others, and the way into the next fight. Fights start by themselves if he has
// paid for that.
class HeavenGateMain : public Screen
{
public:
    HeavenGateMain();

    // Asks how everything stands. There is nothing to show if the answer is no.
    void updateUI(Then<bool> answered);

private:
    void showPage(int page);
    void updateFightPrepare(const pb::HeavenGateFightPrepareResponse& reply);
    void updatePersonalRankingList(const pb::HeavenGatePersonalRankingListResponse& reply);
    void showCountDown(int seconds);
    void buyAuto();
    void speedUp();
    void getReward();
    void enableAuto();
    void startByItself();
    void startFight();

    std::shared_ptr<Widget> row_; // of the ranking
    Tabs tabs_;
    Countdown countDown_; // until the next fight may start
    NewDay newDay_;       // with a gate and a tower that are whole again
    pb::HeavenGateFightPrepareResponse camp_;
    TimerHandle auto_;
    bool asking_ = false; // for a fight
    int rest_ = 0;        // seconds before it is asked for by itself again
    int refusals_ = 0;
};

void openCampMain(Screen& opener);
// Opens the choice of a camp for players who have none yet.
void openCamp(Screen& opener, const Errand& errand);
