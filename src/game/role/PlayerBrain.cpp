#include "game/role/PlayerBrain.hpp"

#include "game/role/RoleSprite.hpp"

static constexpr int sightWidth = 41; // in tiles
static constexpr int sightHeight = 20;

void PlayerBrain::update()
{
    if (_role.getAttackTarget()) return;
    if (RoleSprite* const enemy = _role.findTheNearestEnemy(sightWidth, sightHeight))
        _role.attack({.target = enemy, .skill = _role.normalAttack()});
}

// Mercenaries who fight leave their enemy for whoever strikes the hero.
void PlayerBrain::handleEvent(const Event& event)
{
    if (!event.is(Events::Hurt)) return;
    for (const RoleRef& one : _role.slaves) {
        RoleSprite* const slave = one.living();
        const BaseState* const fight =
            slave ? slave->getFSM().getRecentState(StateType::Attack) : nullptr;
        if (fight && !fight->msg().helpsHero)
            slave->attack(
                {.target = event.attacker, .skill = slave->normalAttack(), .helpsHero = true});
    }
}
