/*
 * Pairs the pointer with a weak hold on the figure's life, so living asks only a figure that still
 * exists whether it is dead.
 */
#include "game/role/RoleRef.hpp"

#include "game/role/RoleSprite.hpp"

RoleRef::RoleRef(RoleSprite* role) : role_(role)
{
    if (role) life_ = role->life();
}

RoleSprite* RoleRef::living() const
{
    RoleSprite* const role = get();
    return role && !role->isDead() ? role : nullptr;
}
