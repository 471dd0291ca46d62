#include "game/role/Effects.hpp"

#include "game/role/Formula.hpp"
#include "game/role/RoleSprite.hpp"
#include "game/role/StateAttack.hpp"

// The attack that is under way, if that is what the figure does right now.
static StateAttack* attackOf(RoleSprite& role)
{
    return role.getFSM().is(StateType::Attack) ? role.getFSM().getRecent<StateAttack>() : nullptr;
}

// The victim flinches, flies or dies.
static void react(RoleSprite& caster, RoleSprite& target, bool critical)
{
    using namespace Priorities;
    const StateAttack* const attack = attackOf(caster);
    const Knock knock = attack ? attack->knock : Knock{};
    if (target.isDead()) {
        target.handleEvent(Events::Dead({.attacker = caster, .knock = knock}));
        return;
    }
    EventFields hurt{.attacker = caster, .knock = knock};
    const bool heavy =
        knock || critical || (attack && attack->msg().skill != caster.normalAttack());
    if (heavy) hurt.priority = StateHurt_SkillAttack;
    target.handleEvent(Events::Hurt(std::move(hurt)));
}

static void countCombo(RoleSprite& caster)
{
    StateAttack* const attack = attackOf(caster);
    if (!attack || !attack->countsCombo) return;
    attack->countsCombo = false; // once for each animation
    ++caster.combo;
    if (caster.getAIType() == Consts::AIType::Player)
        caster.getGameLayer().updateCombo(caster.combo, caster);
}

static void wound(RoleSprite& caster, RoleSprite& target, const SkillEffect& effect)
{
    const auto [amount, critical] =
        Formula::calcAttackDamage(caster.getRoleData(), target.getRoleData(), effect);
    if (target.getGameLayer().hitBuilding(target, caster, amount)) return;
    target.setDamageX(&caster, amount, critical, true);
    if (amount > 0) countCombo(caster);
    react(caster, target, critical);
}

void Effects::apply(RoleSprite& caster, RoleSprite& target, const SkillEffect& effect)
{
    if (effect.effect_id == "p_damage" || effect.effect_id == "m_damage")
        wound(caster, target, effect);
}
