/*
 * Applies one effect of a skill to one target. Damage is worked out by Formula, taken off the
 * target and answered by a flinch or death; most other effects become buffs. The Blow goes along
 * from effect to effect and adds up the damage dealt, which a later drain feeds on, so in a skill
 * the damage has to come before the drain.
 */
#include "game/role/Effects.hpp"

#include "game/role/EffectMark.hpp"
#include "game/role/Formula.hpp"
#include "game/role/LastingEffects.hpp"
#include "game/role/RoleSprite.hpp"
#include "game/role/StateAttack.hpp"

#include <algorithm>
#include <cmath>

// The victim flinches, flies or dies.
static void react(const Blow& blow, RoleSprite& target, bool critical)
{
    // Death is told first, even after a pet's blow, and then names no attacker.
    if (target.isDead()) {
        target.handleEvent(Events::Dead({.attacker = blow.caster, .knock = blow.knock}));
        return;
    }
    if (!blow.caster) return; // a pet's blow doesn't hold anybody up
    EventFields hurt{.attacker = blow.caster, .knock = blow.knock};
    // The state keeps the rank of its event, so this flinch holds at 6, where one from a plain
    // blow holds at 1.
    if (blow.heavy || blow.knock || critical) hurt.priority = Priorities::StateHurt_SkillAttack;
    target.handleEvent(Events::Hurt(std::move(hurt)));
}

static void countCombo(RoleSprite& caster)
{
    // A blow that lands when its caster is no longer attacking, as a late bullet may, adds
    // nothing.
    StateAttack* const attack =
        caster.getFSM().is(StateType::Attack) ? caster.getFSM().getRecent<StateAttack>() : nullptr;
    if (!attack || !attack->countsCombo) return;
    // One swing that hits three figures raises the combo by 1, not by 3.
    attack->countsCombo = false; // once for each animation
    ++caster.combo;
    if (caster.getAIType() == Consts::AIType::Player)
        caster.getGameLayer().updateCombo(caster.combo, caster);
}

static Formula::Damage damageOf(const Blow& blow, const RoleSprite& target,
                                const SkillEffect& effect)
{
    if (blow.caster)
        return Formula::calcAttackDamage(blow.caster->getRoleData(), target.getRoleData(), effect);
    // Without a caster there has to be a pet, as it is used here unchecked. Its damage is rounded
    // up and marked as critical.
    const double amount = Formula::calcPetMagicalAttackDamageNew(*blow.pet, target.getRoleData());
    return {static_cast<int>(std::ceil(amount)), true};
}

static void wound(Blow& blow, RoleSprite& target, const SkillEffect& effect)
{
    const auto [amount, critical] = damageOf(blow, target, effect);
    if (blow.caster && target.getGameLayer().hitBuilding(target, *blow.caster, amount)) {
        countCombo(*blow.caster); // none misses a house
        return;
    }
    // A building that hitBuilding() didn't deal with, or that a pet has struck, takes no damage
    // and doesn't react.
    if (target.isBuilding()) return;
    target.setDamageX(blow.caster, amount, critical, true);
    // Counts the amount as calculated, whatever setDamageX() makes of it.
    blow.dealt += amount;
    if (amount > 0 && blow.caster) countCombo(*blow.caster);
    react(blow, target, critical);
}

// A part of what the blow has done to its victim goes to the one who struck.
static void drain(const Blow& blow, RoleSprite& target, const SkillEffect& effect)
{
    if (!blow.caster || target.isBuilding() || blow.dealt <= 0) return;
    showOnce(target, effect.effect_id);
    blow.caster->heal(effect.healing(blow.dealt));
}

// More strength is for those who use that kind.
static bool suits(const RoleSprite& target, const std::string& effect)
{
    const bool mage = target.getRoleData().getOccupation() == Consts::Occupation::Magic;
    // "pa_increase" passes over mages and "ma_increase" everybody else; any other effect suits
    // all.
    return effect == "pa_increase" ? !mage : effect == "ma_increase" ? mage : true;
}

void Effects::apply(Blow& blow, RoleSprite& target, const SkillEffect& effect)
{
    const std::string& id = effect.effect_id;
    // Comes before the check for death, so that a blow that kills still feeds its caster.
    if (id == "suck_blood") return drain(blow, target, effect);
    if (target.isDead()) return;
    if (id == "p_damage" || id == "m_damage") return wound(blow, target, effect);
    if (target.isBuilding() || !suits(target, id)) return;
    // An effect for which there is no buff gives null and leaves the figure as it was.
    if (auto buff = createBuff(blow.caster, target, effect))
        target.buffs().applyBuff(std::move(buff));
}
