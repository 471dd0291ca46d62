#pragma once

#include "game/scenes/Screen.hpp"

class BattleScene;

// The morning after the endless night: how many waves were stood, and what place that gives.
class UIMoonBattleResult : public Screen
{
public:
    UIMoonBattleResult(BattleScene& fight, int waves, int rank);
};
