#pragma once

#include "HeavenRushTowerRecords.pb.h"

#include <vector>

// What the player knows of the tower's ladder.
struct HeavenRushTower
{
    // The player's own record, with honour and challenges left.
    pb::HeavenRushTowerPlayerPB player_info;

    // Whom he may fight, and whether they are still the free ones: a new screen then shows them
    // without a request.
    struct
    {
        std::vector<pb::HeavenRushTowerPlayerPB> data;
        bool is_free_update = false;
    } defenders_info;
};

// One of the session's records: it is emptied with the others, see GameSession::emptyRecords.
HeavenRushTower& towerRecords();
