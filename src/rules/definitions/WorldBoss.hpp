#pragma once

#include "rules/definitions/Values.hpp"

#include <vector>

namespace define {

struct WorldBoss
{
    int boss_id = 0; // its card
    std::vector<Reward> displayReward;

    static void columns(auto& row, auto&& column)
    {
        column("boss_id", row.boss_id);
        column("displayReward", row.displayReward);
    }
};

} // namespace define
