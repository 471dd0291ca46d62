#pragma once

#include "game/battle/BattleHud.hpp"

// What lies over a duel in the arena. The player only looks on, so it leaves the field free until
// there is a result.
class UIArenaBattle : public BattleHud
{
public:
    void countDown(Then<> then) override;
    void showArenaResult(bool won, const pb::ArenaEndFightResponse& reply) override;
};
