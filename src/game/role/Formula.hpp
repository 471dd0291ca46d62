#pragma once

namespace define {
struct Card;
struct Pet;
} // namespace define
class PlayerPetInfo;
class RoleData;
struct BattleAttributes;
struct SkillEffect;

// The rules that decide a battle.
namespace Formula {

struct Damage
{
    int amount = 0;
    bool critical = false;
};

// What one blow does by an effect that wounds, "p_damage" or "m_damage". It may miss.
Damage calcAttackDamage(const RoleData& attacker, const RoleData& target,
                        const SkillEffect& effect);
// Warriors beat hunters, hunters beat mages, and mages beat warriors.
double getDamageBonus(const RoleData& attacker, const RoleData& target);
// What the skill of the player's pet does. It never misses.
double calcPetMagicalAttackDamageNew(const PlayerPetInfo& pet, const RoleData& target);
// What a pet gives the main hero that it goes along with.
void loadPetAddTo(BattleAttributes& hero, const define::Pet& pet);

// What a role can take in the arena's own reckoning, which knows neither equipment nor pets. A
// range is drawn anew each time.
double getRoleBaseHP(const define::Card& role, int level);

} // namespace Formula
