/*
 * Shows the idle movement at each update and never ends by itself.
 */
#include "game/role/StateIdle.hpp"

#include "game/role/RoleSprite.hpp"

bool StateIdle::update(double)
{
    _role.show("idle");
    return false;
}
