#pragma once

namespace define {
struct Attributes;
struct EquipStrengthen;
} // namespace define

// How strong somebody is, as one number that players compare. Its parts are added up, and it is
// always the same for the same hero, so that only a step forward ever changes it.
namespace fightPower {

double ofHero(const define::Attributes& row, int level);
double ofPet(const define::Attributes& row, int level);
// Each piece that a hero wears, as far as it is strengthened.
double ofEquipment(const define::EquipStrengthen& piece);
// Each skill that a hero or a pet has learnt.
double ofSkill(int level);

} // namespace fightPower
