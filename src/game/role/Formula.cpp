/*
 * Works out the damage of attacks and of the pet's skill, what a pet adds to its hero, and the
 * base life of a card. An attack first rolls whether it hits, then whether it is critical, and
 * then multiplies its factors with the strength left after defence. Physical and magical damage
 * share the same code and differ only in the attributes that a Kind points to.
 */
#include "game/role/Formula.hpp"

#include "game/App.hpp"
#include "game/common/Random.hpp"
#include "game/player/GameData.hpp"
#include "game/player/PlayerInfo.hpp"
#include "game/player/PlayerPetInfo.hpp"
#include "game/role/RoleData.hpp"
#include "game/role/Skill.hpp"

#include <algorithm>
#include <cmath>

namespace Formula {

using Attribute = double BattleAttributes::*;
using Role = BattleAttributes;

// Ratings count in ten-thousandths.
static constexpr double rating = 0.0001;

// The attributes that decide a blow, of the two kinds there are.
struct Kind
{
    Attribute attack;
    Attribute defence;
    Attribute breaks;      // so much of the defence
    Attribute penetration; // against the target's reduction
    Attribute reduction;
};
static constexpr Kind physical{&Role::pAtk, &Role::pDef, &Role::pPDef, &Role::pPnt, &Role::pImu};
static constexpr Kind magical{&Role::mAtk, &Role::mDef, &Role::mPDef, &Role::mPnt, &Role::mImu};

double getDamageBonus(const RoleData& attacker, const RoleData& target)
{
    constexpr int occupations = 3;
    constexpr double better = 1.25;
    constexpr double worse = 0.8;
    const int one = attacker.getOccupation();
    const int other = target.getOccupation();
    const auto known = [](int occupation) { return occupation >= 1 && occupation <= occupations; };
    if (!known(one) || !known(other) || one == other) return 1;
    // Each beats the next in a circle: 1 has 1.25 against 2, 2 against 3 and 3 against 1, while
    // the other way round it is 0.8. For 2 against 1, 1 % 3 + 1 is 2, so it is worse.
    return other % occupations + 1 == one ? worse : better;
}

// Without any attack there is no damage, however thin the armour.
static double strength(double attack, double defence)
{
    // Defence has less and less effect but never stops everything: an attack of 100 keeps 100
    // against 0, 50 against 100 and 25 against 300.
    return attack > 0 ? attack * attack / (attack + std::max(defence, 0.0)) : 0;
}

Damage calcAttackDamage(const RoleData& attacker, const RoleData& target, const SkillEffect& effect)
{
    const Kind& kind = effect.effect_id == "m_damage" ? magical : physical;
    const auto lead = [&](Attribute ours, Attribute theirs) {
        // A lead of 1000 points is worth 0.1, and a target that is ahead makes it negative.
        return (attacker.get(ours) - target.get(theirs)) * rating;
    };
    // Equal ratings hit in 90 of 100 cases. A lead of 1000 would make that certain, but it stops
    // at 0.99; however far behind, 0.2 remains.
    const double hit = std::clamp(0.9 + lead(&Role::rHit, &Role::rEva), 0.2, 0.99);
    if (Random::uniform() >= hit) return {};
    const double critical = std::clamp(0.05 + lead(&Role::rCrt, &Role::rTgs), 0.05, 0.4);
    const bool isCritical = Random::uniform() < critical;
    const double fury = isCritical ? std::clamp(1.5 + lead(&Role::kil, &Role::grd), 1.2, 2.0) : 1;
    const double piercing = std::clamp(1 + lead(kind.penetration, kind.reduction), 0.6, 1.2);
    // 2000 points of breaking leave 80% of the defence. Past 10000 a positive defence would turn
    // negative, which strength() counts as none.
    const double defence = target.get(kind.defence) * (1 - rating * attacker.get(kind.breaks));
    const double raw = getDamageBonus(attacker, target) * piercing * fury *
                       strength(attacker.get(kind.attack), defence);
    // Rounded up after the effect has had its say, so even a fraction of a point costs a whole
    // one.
    return {static_cast<int>(std::ceil(effect.of(raw))), isCritical};
}

double calcPetMagicalAttackDamageNew(const PlayerPetInfo& pet, const RoleData& target)
{
    if (!pet.define) return 0;
    const define::Skill* const skill = pet.active_skill.getDefineByID();
    if (!skill || skill->effects.empty()) return 0;
    const auto part = [&](const Kind& kind, double base, double growth) {
        // Unlike an attack, this has no roll, no occupation bonus and no penetration. An effect
        // without a percentage does nothing.
        return (1 - rating * target.get(kind.reduction)) *
               strength(base + growth * pet.level, target.get(kind.defence)) *
               skill->effects.front().percent.value_or(0) / 100;
    };
    const define::Vip* const vip = app.GameData->vips.find(app.GameSession->getPlayerInfo().vip);
    // A value of 20 gives 1.2; a level that isn't in the table gives 1.
    const double favour = 1 + (vip ? vip->pet_skill_times : 0) / 100.0;
    const double body = part(physical, pet.define->base_pa, pet.define->multi_pa);
    // The magical side counts only if the physical one yields nothing; the two are never added.
    return favour * (body > 0 ? body : part(magical, pet.define->base_ma, pet.define->multi_ma));
}

void loadPetAddTo(BattleAttributes& hero, const define::Pet& pet)
{
    // Changes the hero in place, so a second call would add the pet on top of itself. An addition
    // of 1000 takes a tenth off this one and adds a tenth to each of the others.
    hero.atkSpd *= 1 - pet.maincard_as_add * rating; // the shorter, the faster
    hero.movSpd *= 1 + pet.maincard_ms_add * rating;
    hero.HP *= 1 + pet.maincard_hp_add * rating;
    hero.pAtk *= 1 + pet.maincard_pa_add * rating;
    hero.mAtk *= 1 + pet.maincard_ma_add * rating;
    hero.pDef *= 1 + pet.maincard_arm_add * rating;
    hero.mDef *= 1 + pet.maincard_mr_add * rating;
}

double getRoleBaseHP(const define::Card& role, int level)
{
    const double growth = role.multi_hp * 1.5;
    // Grows with the square of the level: with multi_hp 10 at level 10, growth is 15, and 300 +
    // 150 come on top of the drawn base.
    return Random::draw(role.base_hp) + growth / 5 * level * level + growth * level;
}

} // namespace Formula
