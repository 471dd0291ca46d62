/*
 * Orders a normal attack on the nearest enemy at each update.
 */
#include "game/role/TouchAttacker.hpp"

#include "game/role/RoleSprite.hpp"

void TouchAttacker::update()
{
    _role.attack({.target = _role.findTheNearestEnemy(1, 1), .skill = _role.normalAttack()});
}
