/*
 * Describes one VIP level as a plain row: the money that reaches it and the bonuses and daily
 * counts that come with it.
 */
#pragma once

namespace define {

// What a VIP level grants.
struct Vip
{
    int level = 0;
    double cash = 0;     // yuan, in all, that reach it
    // Nothing here divides by a hundred, so a rate of 20 leaves this row as 20 and its reader has
    // to scale it.
    double pet_rate = 0; // percent, as are all rates and multiples but the log-in's
    double pet_skill_times = 0;
    double coin_multiply = 0;
    double exp_multiply = 0;
    double equipment_strengthen_rate = 0;
    double login_bonus_multiply = 0;
    int hell_challenge_time = 0;
    int arena_challenge_time = 0;
    int weep_count = 0; // sweeps a day
    int extra_energy_package = 0;
    int heaven_rush_tower_reset_challenge_time = 0;

    // As row is taken by auto&, one list serves constant and changeable rows alike. Level and cash
    // are passed without a third argument, all others with 0.
    static void columns(auto& row, auto&& column)
    {
        column("level", row.level);
        column("cash", row.cash);
        column("pet_rate", row.pet_rate, 0);
        column("pet_skill_times", row.pet_skill_times, 0);
        column("coin_multiply", row.coin_multiply, 0);
        column("exp_multiply", row.exp_multiply, 0);
        column("equipment_strengthen_rate", row.equipment_strengthen_rate, 0);
        column("login_bonus_multiply", row.login_bonus_multiply, 0);
        column("hell_challenge_time", row.hell_challenge_time, 0);
        column("arena_challenge_time", row.arena_challenge_time, 0);
        column("weep_count", row.weep_count, 0);
        column("extra_energy_package", row.extra_energy_package, 0);
        column("heaven_rush_tower_reset_challenge_time", row.heaven_rush_tower_reset_challenge_time,
               0);
    }
};

} // namespace define
