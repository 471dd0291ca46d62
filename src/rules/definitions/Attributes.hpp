#pragma once

#include "rules/definitions/Values.hpp"

namespace define {

// What heroes, monsters and pets are strong in: a base, and what each level adds to it. Ratings
// count in ten-thousandths.
struct Attributes
{
    Range base_hp;
    Range base_pa;  // physical attack
    Range base_ma;  // magical attack
    Range base_arm; // armour
    Range base_mr;  // magic resistance
    Range base_cs;  // critical rating
    Range base_tgs; // toughness, which critical hits have to overcome
    Range base_hit;
    Range base_avo;  // dodging
    Range base_arp;  // how much armour is ignored
    Range base_mrp;  // how much magic resistance is ignored
    Range base_hp5;  // hit points that come back
    Range base_ld;   // life stolen
    Range base_pdr;  // physical damage taken off
    Range base_mdr;  // magical damage taken off
    Range base_pdrp; // what gets through base_pdr
    Range base_mdrp; // what gets through base_mdr
    Range base_csb;  // how much worse critical hits are
    Range base_csr;  // how much of that is warded off
    Range base_as;   // milliseconds from one attack to the next
    Range base_ms;   // speed of movement

    double multi_hp = 0;
    double multi_pa = 0;
    double multi_ma = 0;
    double multi_arm = 0;
    double multi_mr = 0;

    static void columns(auto& row, auto&& column)
    {
        column("base_hp", row.base_hp);
        column("base_pa", row.base_pa);
        column("base_ma", row.base_ma);
        column("base_arm", row.base_arm);
        column("base_mr", row.base_mr);
        column("base_cs", row.base_cs);
        column("base_tgs", row.base_tgs);
        column("base_hit", row.base_hit);
        column("base_avo", row.base_avo);
        column("base_arp", row.base_arp);
        column("base_mrp", row.base_mrp);
        column("base_hp5", row.base_hp5);
        column("base_ld", row.base_ld);
        column("base_pdr", row.base_pdr);
        column("base_mdr", row.base_mdr);
        column("base_pdrp", row.base_pdrp);
        column("base_mdrp", row.base_mdrp);
        column("base_csb", row.base_csb);
        column("base_csr", row.base_csr);
        column("base_as", row.base_as);
        column("base_ms", row.base_ms);
        column("multi_hp", row.multi_hp);
        column("multi_pa", row.multi_pa);
        column("multi_ma", row.multi_ma);
        column("multi_arm", row.multi_arm);
        column("multi_mr", row.multi_mr);
    }
};

} // namespace define
