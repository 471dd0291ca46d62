#include "game/role/GameLayer.hpp"

#include "game/role/RoleSprite.hpp"

engine::Vec2 GameLayer::getDefaultPostionForSlave(const RoleSprite& slave) const
{
    return slave.position();
}
