#include "game/role/TapTarget.hpp"

#include "engine/Touch.hpp"
#include "game/role/RoleSprite.hpp"

using namespace engine;

static constexpr float around = 20; // so much larger than it looks, for fingers

static bool touches(const RoleSprite& role, Vec2 at)
{
    const Rect body = role.armature().area();
    return Rect{body.x - around, body.y - around, body.width + 2 * around, body.height + 2 * around}
        .contains(role.armature().fromScreen(at));
}

// An order that has to wait may be replaced by the next, so it takes no skill.
static void strike(RoleSprite& hero, RoleSprite& enemy)
{
    if (hero.getAttackTarget() == &enemy) return;
    const bool atOnce = hero.canHandleEvent(Events::UserClickAttack());
    hero.handleEvent(Events::UserClickAttack(
        {.target = enemy, .skill = atOnce ? hero.autoSkills().takeForTap() : hero.normalAttack()}));
}

void takeTaps(RoleSprite& role)
{
    role.armature().listen({.began = [&role](const Touch& touch) {
        const GameLayer& layer = role.getGameLayer();
        RoleSprite* const hero = layer.getHero();
        const bool mine = layer.takesTaps() && hero && !hero->isDead() && !role.isDead() &&
                          layer.areEnemies(*hero, role) && touches(role, touch.at);
        if (mine) strike(*hero, role);
        return mine ? Claim::swallow : Claim::no;
    }});
}
