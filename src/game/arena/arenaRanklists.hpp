#pragma once

#include "game/arena/arenaPlayerPB.hpp"

namespace pb {
class ArenaRankListResponse;
}

// The best of the arena, as the server told last.
class arenaRanklists
{
public:
    std::vector<arenaPlayerPB> players; // the first comes last

    void getPlayers(const pb::ArenaRankListResponse& reply);
};
