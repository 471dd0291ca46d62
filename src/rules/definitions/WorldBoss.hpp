#pragma once

#include "rules/definitions/Values.hpp"

#include <vector>

namespace define {

struct WorldBoss
{
    int boss_id = 0;   // its card
    int double_id = 0; // and that of those who look like it
    std::vector<Reward> displayReward;

    static void columns(auto& row, auto&& column)
    {
        column("boss_id", row.boss_id);
        column("double_id", row.double_id);
        column("displayReward", row.displayReward);
    }
};

} // namespace define
