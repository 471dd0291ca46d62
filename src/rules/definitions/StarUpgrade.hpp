#pragma once

#include <array>

namespace define {

// What it takes to raise a hero from this star to the next.
struct StarUpgrade
{
    double fixed_cash = 0;    // diamonds in any case
    double centile_value = 0; // and for each percent that the souls leave open
    int coin_cost = 0;
    int soul_slot = 0;
    int soul_capcity = 0;          // souls that a slot takes
    std::array<double, 6> souls{}; // percent that a soul adds, by the star its hero starts with

    double soul(int initialStar) const { return souls.at(initialStar - 1); }

    static void columns(auto& row, auto&& column)
    {
        column("fixed_cash", row.fixed_cash);
        column("centile_value", row.centile_value);
        column("coin_cost", row.coin_cost);
        column("soul_slot", row.soul_slot);
        column("soul_capcity", row.soul_capcity);
        column("star1_soul", row.souls[0]);
        column("star2_soul", row.souls[1]);
        column("star3_soul", row.souls[2]);
        column("star4_soul", row.souls[3]);
        column("star5_soul", row.souls[4]);
        column("star6_soul", row.souls[5]);
    }
};

} // namespace define
