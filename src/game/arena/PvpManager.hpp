#pragma once

#include "engine/Then.hpp"

namespace pb {
class HeavenGateFightPrepareResponse;
class HeavenRushTowerPlayerPB;
} // namespace pb
class arenaPlayerPB;

// Starts the fights against other players. Each kind is defined in its own room.
class PvpManager
{
public:
    // Both as the lobby shows them. `then` hears whether there will be a fight, see startBattle.
    void startFight(const arenaPlayerPB& opponent, const arenaPlayerPB& player,
                    engine::Then<bool> then = {});
    // For gate and tower, as the camp's screen shows them.
    void startCampFight(const pb::HeavenGateFightPrepareResponse& camp,
                        engine::Then<bool> then = {});
    // For a place on the tower's ladder.
    void startTowerFight(const pb::HeavenRushTowerPlayerPB& player,
                         const pb::HeavenRushTowerPlayerPB& opponent, engine::Then<bool> then = {});
};
