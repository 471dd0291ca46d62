/*
 * Gives monsters their shared steps: walking to the player's headquarters, reporting their
 * arrival, and fighting on the way.
 */
#include "game/role/Invader.hpp"

#include "game/role/RoleSprite.hpp"
#include "game/role/WalkMap.hpp"

// 14 tiles straight ahead count as near, since 196 is within 200, but 15 make 225.
static constexpr int near = 200; // squared, in tiles

void Invader::walk()
{
    if (RoleSprite* const entry = _role.getGameLayer().getHeroEntry())
        _role.moveTo({.destination = entry->position(), .road = true, .keep = false});
}

// This isn't a mere question: each call on the same tile reports the entry again, so callers
// should stop once it returns true.
bool Invader::enters()
{
    GameLayer& layer = _role.getGameLayer();
    const RoleSprite* const entry = layer.getHeroEntry();
    if (!entry) return false;
    const int distance = squaredDistance(_role.getTile(), entry->getTile());
    if (distance == 0)
        layer.enterEntry(_role);
    else if (distance <= near)
        layer.nearEntry(_role);
    return distance == 0;
}

void Invader::fight(const RoleRef& enemy)
{
    _role.attack({.target = enemy, .skill = _role.normalAttack(), .duration = patience});
}
