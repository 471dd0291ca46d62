/*
 * Lets a monster hold still until an enemy is in sight, then hands that enemy to the shared
 * fighting code.
 */
#include "game/role/Guard.hpp"

#include "game/App.hpp"
#include "game/role/RoleSprite.hpp"

static constexpr int guardSightWidth = 30; // in tiles
static constexpr int guardSightHeight = 20;

void Guard::update()
{
    if (app.RoleEditor) return;
    // enters() has to run first: besides answering, it tells the layer that the monster is near or
    // inside.
    if (enters() || !_role.getGameLayer().monstersHunt() || _role.getAttackTarget()) return;
    fight(_role.findTheNearestEnemy(guardSightWidth, guardSightHeight));
}
