/*
 * Derives drawing order from the map's height and gives a default place for mercenaries, which is
 * simply where they already stand.
 */
#include "game/role/GameLayer.hpp"

#include "game/role/RoleSprite.hpp"
#include "game/role/WalkMap.hpp"

int GameLayer::orderAt(engine::Vec2 place)
{
    // On a map 1000 high, y 300 gives order 700 and y 100 gives 900, in front of it.
    return static_cast<int>(getTileMap().size().height - place.y);
}

engine::Vec2 GameLayer::getDefaultPostionForSlave(const RoleSprite& slave) const
{
    return slave.position();
}
