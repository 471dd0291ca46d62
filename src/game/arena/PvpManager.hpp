#pragma once

#include "engine/Then.hpp"

class arenaPlayerPB;

// Starts the fights of the arena.
class PvpManager
{
public:
    // Both as the lobby shows them. `then` hears whether there will be a fight, see startBattle.
    void startFight(const arenaPlayerPB& opponent, const arenaPlayerPB& player,
                    engine::Then<bool> then = {});
};
