/*
 * Keeps the map's taken tiles in step with one figure, which holds one tile at most.
 */
#include "game/role/Foothold.hpp"

#include "game/role/RoleSprite.hpp"
#include "game/role/WalkMap.hpp"

void Foothold::update()
{
    if (_role.isDead() || _role.isBuilding())
        leave();
    else if (!_role.isMoving())
        take(_role.getTile());
}

void Foothold::take(engine::TileCoord tile)
{
    if (_tile == tile) return;
    leave();
    _role.getGameLayer().getTileMap().take(tile);
    _tile = tile;
}

bool Foothold::hasRoom()
{
    const engine::TileCoord tile = _role.getTile();
    // Its own claim has to go first, or the tile would look taken because of the figure itself.
    // Afterwards it holds the tile again, whatever the answer.
    leave();
    const bool room = !_role.getGameLayer().getTileMap().isTaken(tile);
    take(tile);
    return room;
}

void Foothold::leave()
{
    if (_tile) _role.getGameLayer().getTileMap().leave(*_tile);
    _tile.reset();
}
