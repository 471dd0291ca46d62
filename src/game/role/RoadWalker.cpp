/*
 * Sends a monster down its road at the start and again whenever it falls idle, as long as monsters
 * hunt. A blow interrupts that with a fight, after which idleness leads it back to the road.
 */
#include "game/role/RoadWalker.hpp"

#include "game/App.hpp"
#include "game/role/RoleSprite.hpp"
#include "game/role/StateAttack.hpp"

RoadWalker::RoadWalker(RoleSprite& role) : Invader(role)
{
    if (role.getGameLayer().monstersHunt() && !app.RoleEditor) walk();
}

void RoadWalker::update()
{
    if (app.RoleEditor) return; // it is there to be struck
    if (!enters() && _role.getGameLayer().monstersHunt() && _role.getFSM().is(StateType::Idle))
        walk();
}

void RoadWalker::handleEvent(const Event& event)
{
    if (app.RoleEditor || !event.is(Events::Hurt)) return;
    auto* const fighting = _role.getFSM().getRecent<StateAttack>();
    const RoleSprite* const enemy = fighting ? fighting->target() : nullptr;
    // Blows from its present enemy prolong the fight; those of others don't draw it away.
    if (enemy && enemy == event.attacker.get())
        fighting->resetDuration(patience);
    else if (!enemy && _role.getGameLayer().monstersHunt())
        fight(event.attacker);
}
