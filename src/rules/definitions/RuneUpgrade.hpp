#pragma once

#include "rules/definitions/Values.hpp"

namespace define {

// A rune of a star at a level: what the next level takes, and what it falls into. Pieces go by
// stars.
struct RuneUpgrade
{
    int star = 0;
    int level = 0;
    double piece_cash = 0; // diamonds for a missing piece of this star
    int upgrade_coin = 0;
    Amounts upgrade_piece;
    int decompose_energy = 0;
    Amounts decompose_piece;

    static void columns(auto& row, auto&& column)
    {
        column("star", row.star);
        column("level", row.level);
        column("piece_cash", row.piece_cash);
        column("upgrade_coin", row.upgrade_coin, 0);
        column("upgrade_piece", row.upgrade_piece);
        column("decompose_energy", row.decompose_energy, 0);
        column("decompose_piece", row.decompose_piece);
    }
};

} // namespace define
