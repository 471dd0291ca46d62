#pragma once

#include "rules/definitions/Values.hpp"

#include <string>
#include <vector>

namespace define {

// What a rank earns: in the arena, against the world boss, on the tower's ladder or for a camp.
struct RankReward
{
    std::vector<Reward> reward_list;

    static std::string arenaKey(int rank) { return "1|" + std::to_string(rank); }
    static std::string worldBossKey(int rank) { return "2|" + std::to_string(rank); }
    static std::string towerKey(int rank) { return "3|" + std::to_string(rank); }
    static std::string campKey(int rank) { return "4|" + std::to_string(rank); }

    static void columns(auto& row, auto&& column) { column("reward_list", row.reward_list); }
};

// What the arena's points buy, or the tower's honour.
struct ScoreReward
{
    std::vector<Reward> reward_list;
    int price = 0; // in these

    static void columns(auto& row, auto&& column)
    {
        column("reward_list", row.reward_list);
        column("price", row.price, 0);
    }
};

} // namespace define
