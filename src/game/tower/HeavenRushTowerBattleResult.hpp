#pragma once

#include "game/scenes/Screen.hpp"

namespace pb {
class HeavenRushTowerEndFightRequest;
class HeavenRushTowerEndFightResponse;
} // namespace pb
class BattleScene;

// How a fight for the tower's ladder came out, and what it was worth.
class HeavenRushTowerBattleResult : public Screen
{
public:
    HeavenRushTowerBattleResult(BattleScene& fight,
                                const pb::HeavenRushTowerEndFightRequest& report,
                                const pb::HeavenRushTowerEndFightResponse& reply);

private:
    void mourn(const char* picture);
};
