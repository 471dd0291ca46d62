#pragma once

#include "engine/TileMap.hpp"
#include "game/role/WaySearch.hpp"

#include <optional>
#include <vector>

inline int squaredDistance(engine::TileCoord one, engine::TileCoord other)
{
    const int x = other.x - one.x;
    const int y = other.y - one.y;
    return x * x + y * y;
}

// The ground that figures walk on: where they can go, who stands where, the roads, and the way from
// one place to another.
class WalkMap : public engine::TileMap
{
public:
    explicit WalkMap(const std::string& file);

    bool isValidPosition(engine::Vec2 point) const { return isValid(tileAt(point)); }
    bool isValid(engine::TileCoord tile) const;

    // Who stands on a tile takes the ones beside it as well: figures are two tiles wide, and nobody
    // should stand in another. Foothold keeps the count.
    void take(engine::TileCoord tile) { count(tile, 1); }
    void leave(engine::TileCoord tile) { count(tile, -1); }
    bool isTaken(engine::TileCoord tile) const;
    bool isFree(engine::TileCoord tile) const { return isValid(tile) && !isTaken(tile); }

    // The corners of the way to a point, which itself comes last, around walls and, where that
    // isn't much longer, around those who stand.
    std::vector<engine::Vec2> findWay(engine::Vec2 from, engine::Vec2 to);
    // The free tile nearest to one, and of several the first on the way from somewhere. It doesn't
    // look far.
    std::optional<engine::TileCoord> nearestFree(engine::TileCoord to,
                                                 engine::TileCoord from) const;
    // The middle of a free tile, or of this one if there is none.
    engine::Vec2 freePlaceNear(engine::TileCoord tile, engine::TileCoord from) const;
    engine::Vec2 freePlaceNear(engine::TileCoord tile) const { return freePlaceNear(tile, tile); }

    // The corners of a road, counted from 1, in the order in which monsters walk them.
    const std::vector<engine::Vec2>& road(int line) const;

private:
    void count(engine::TileCoord tile, int change);
    std::size_t index(engine::TileCoord tile) const
    {
        return static_cast<std::size_t>(tile.y * columns() + tile.x);
    }

    std::vector<int> takers_;
    std::vector<std::vector<engine::Vec2>> roads_;
    WaySearch search_;
};
