#include "game/role/SkillHits.hpp"

#include "game/common/Utils.hpp"
#include "game/role/Effects.hpp"
#include "game/role/RoleSprite.hpp"

void SkillHits::attackBySkill(Skill& skill, RoleSprite* target)
{
    skill.setLastUseTime(_role.getGameLayer().time());
    int hits = 0;
    if (target && !target->isDead() && _role.isInAttackRange(*target, &skill)) {
        hit(*target, skill);
        ++hits;
    }
    if (hits >= skill.target_num()) return;
    for (RoleSprite* const enemy : _role.enemiesInWindow()) {
        if (enemy == target || enemy->isDead() || !_role.isInAttackRange(*enemy, &skill)) continue;
        hit(*enemy, skill);
        if (++hits >= skill.target_num()) return;
    }
}

void SkillHits::attackByBuff(Skill& skill, RoleSprite* target)
{
    skill.setLastUseTime(_role.getGameLayer().time());
    if (target && !target->isDead()) processBuff(*target, skill);
}

void SkillHits::hit(RoleSprite& target, const Skill& skill)
{
    processBuff(target, skill);
}

void SkillHits::processBuff(RoleSprite& target, const Skill& skill)
{
    for (const SkillEffect& effect : skill.effects())
        if (roll(effect.probability.value_or(100) * 0.01)) Effects::apply(_role, target, effect);
}

// Until they fly, they arrive at once.
void SkillHits::fireBullet(const Shot&, Skill& skill, RoleSprite* target)
{
    attackBySkill(skill, target);
}

void SkillHits::clearBullets() {}
