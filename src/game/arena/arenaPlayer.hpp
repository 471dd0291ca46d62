#pragma once

#include "game/arena/arenaPlayerPB.hpp"

namespace pb {
class ArenaPlayerListResponse;
}

// How the player stands in the arena, and who can be challenged, as the server told last.
class arenaPlayer
{
public:
    int arenaScore = 0; // what the score shop is paid in
    int bufferTime = 0; // seconds until the next challenge
    int defensePower = 0;
    int rank = 0;        // 0 for none yet
    int remainTimes = 0; // challenges left today
    int resetCash = 0;   // what ending the wait costs
    int totalTimes = 0;  // challenges a day
    int winTimes = 0;
    std::vector<arenaPlayerPB> players; // the opponents, the best last
    arenaPlayerPB currentPlayer;        // the player, as the server has it

    void reviceData(const pb::ArenaPlayerListResponse& reply);
};
