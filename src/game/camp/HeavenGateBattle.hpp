#pragma once

#include "game/hud/PvpHud.hpp"

// What lies over a battle of the camps: who the player is there, and for which camp he fights.
class HeavenGateBattle : public PvpHud
{
public:
    HeavenGateBattle();

    void enter(BattleScene& fight) override;
    void countDown(Then<> then) override;

private:
    bool defends_ = false;
};
