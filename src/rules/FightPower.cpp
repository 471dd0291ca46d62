/*
 * Weighs heroes, pets, equipment and skills in points of one scale, so that a caller can add up
 * the four results. Nothing is stored between calls.
 */
#include "rules/FightPower.hpp"

#include "rules/definitions/Attributes.hpp"
#include "rules/definitions/EquipStrengthen.hpp"

#include <string>

namespace fightPower {

// A hero lives for about eight of its blows, and armour counts for half an attack.
static constexpr double lifeWeight = 1 / 8.;
static constexpr double armourWeight = 1 / 2.;
static constexpr double skillWeight = 12; // for each level

double ofHero(const define::Attributes& row, int level)
{
    // The low end of the range keeps the result fixed for a given row and level. Level 1 already
    // adds one step.
    const auto grown = [level](const define::Range& base, double step) {
        return base.low() + step * level;
    };
    return grown(row.base_hp, row.multi_hp) * lifeWeight + grown(row.base_pa, row.multi_pa) +
           grown(row.base_ma, row.multi_ma) +
           (grown(row.base_arm, row.multi_arm) + grown(row.base_mr, row.multi_mr)) * armourWeight;
}

// Magical attack and magic resistance in the row don't count here.
double ofPet(const define::Attributes& row, int level)
{
    // Level 1 is the bare base: 100 with a step of 10 gives 120 at level 3, where a hero has 130.
    const auto grown = [level](const define::Range& base, double step) {
        return base.low() + step * (level - 1);
    };
    return grown(row.base_hp, row.multi_hp) * lifeWeight + grown(row.base_pa, row.multi_pa) +
           grown(row.base_arm, row.multi_arm) * armourWeight;
}

double ofEquipment(const define::EquipStrengthen& piece)
{
    // An attribute that the piece lacks adds 0.
    const auto adds = [&piece](const char* name) {
        const double* const value = piece.attributes.find(name);
        return value ? *value : 0;
    };
    return adds("base_hp") * lifeWeight + adds("base_pa") + adds("base_ma") +
           (adds("base_arm") + adds("base_mr")) * armourWeight;
}

double ofSkill(int level)
{
    return level * skillWeight;
}

} // namespace fightPower
