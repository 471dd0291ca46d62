#include "game/role/RoadWalker.hpp"

#include "game/role/RoleSprite.hpp"
#include "game/role/StateAttack.hpp"

static constexpr double patience = 3; // seconds with the same enemy after his last blow

RoadWalker::RoadWalker(RoleSprite& role) : Brain(role)
{
    walk();
}

void RoadWalker::walk()
{
    if (RoleSprite* const entry = _role.getGameLayer().getHeroEntry())
        _role.moveTo({.destination = entry->position(), .road = true, .keep = false});
}

void RoadWalker::update()
{
    RoleSprite* const entry = _role.getGameLayer().getHeroEntry();
    if (entry && _role.getTile() == entry->getTile())
        _role.getGameLayer().enterEntry(_role);
    else if (_role.getFSM().is(StateType::Idle))
        walk();
}

void RoadWalker::handleEvent(const Event& event)
{
    if (!event.is(Events::Hurt)) return;
    auto* const fight = _role.getFSM().getRecent<StateAttack>();
    RoleSprite* const enemy = fight ? fight->target() : nullptr;
    if (!enemy)
        _role.attack(
            {.target = event.attacker, .skill = _role.normalAttack(), .duration = patience});
    else if (enemy == event.attacker.get())
        fight->resetDuration(patience);
}
