/*
 * Finds the hero something to do whenever he has no target: the enemy that was clicked, else the
 * nearest in sight, else the walk to the enemy's stronghold. Events reach it from RoleSprite and
 * only change that choice or call the mercenaries; the orders to the hero himself come from
 * update.
 */
#include "game/role/PlayerBrain.hpp"

#include "game/App.hpp"
#include "game/role/RoleSprite.hpp"

static constexpr int heroSightWidth = 41; // in tiles
static constexpr int heroSightHeight = 20;

void PlayerBrain::update()
{
    const GameLayer& layer = _role.getGameLayer();
    if (app.RoleEditor) return; // a designer says what he does
    if (!layer.getFightState() || _role.getAttackTarget()) return;
    RoleSprite* enemy = _chosen.living();
    // A chosen enemy who has died gives nothing here, so the nearest takes his place.
    if (!enemy) enemy = _role.findTheNearestEnemy(heroSightWidth, heroSightHeight);
    if (enemy) {
        _role.attack({.target = enemy, .skill = _role.normalAttack()});
        return;
    }
    RoleSprite* const stronghold = layer.getMonsterEntry();
    // Only out of idleness, so a walk that his player ordered is not cut short.
    if (stronghold && layer.areEnemies(_role, *stronghold) && _role.getFSM().is(StateType::Idle))
        _role.moveTo({.follow = stronghold});
}

void PlayerBrain::handleEvent(const Event& event)
{
    if (event.is(Events::UserClickAttack))
        _chosen = event.target;
    else if (event.is(Events::UserClickMove))
        _chosen = {};
    else if (event.is(Events::Hurt))
        callForHelp(event.attacker);
}

// Mercenaries who fight leave their enemy for whoever strikes the hero.
void PlayerBrain::callForHelp(const RoleRef& attacker)
{
    for (const RoleRef& one : _role.slaves) {
        RoleSprite* const slave = one.living();
        const BaseState* const fight =
            slave ? slave->getFSM().getRecentState(StateType::Attack) : nullptr;
        // The flag marks the new fight, so the next blow on the hero doesn't pull this mercenary
        // away again.
        if (fight && !fight->msg().helpsHero)
            slave->attack({.target = attacker, .skill = slave->normalAttack(), .helpsHero = true});
    }
}
