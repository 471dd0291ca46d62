#pragma once

#include "game/player/RewardRow.hpp"

#include <vector>

namespace pb {
class ArenaRedeemListResponse;
}

// What a win in the arena can be turned into.
struct ScoreGoods
{
    int id = 0;      // in the shop
    RewardRow goods; // the item or piece of equipment itself
    int num = 0;     // how many one purchase gives
    int score_cost = 0;
};

// The score shop, as the server told last.
class scoreItem
{
public:
    std::vector<ScoreGoods> items;
    std::vector<ScoreGoods> equipments;

    void reviceRsp(const pb::ArenaRedeemListResponse& reply);
};
