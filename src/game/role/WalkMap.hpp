#pragma once

#include "engine/TileMap.hpp"
#include "game/role/WaySearch.hpp"

#include <vector>

// The ground that figures walk on: where they can go, who stands where, the roads, and the way from
// one place to another.
class WalkMap : public engine::TileMap
{
public:
    explicit WalkMap(const std::string& file);

    bool isValidPosition(engine::Vec2 point) const { return isValid(tileAt(point)); }
    bool isValid(engine::TileCoord tile) const;

    // A tile is taken by who stands or fights on it; those who walk pass each other. It is counted
    // afresh for every tick.
    void forgetTaken();
    void take(engine::TileCoord tile);
    bool isTaken(engine::TileCoord tile) const;

    // The middles of the tiles on the way to a point, which itself comes last. Where somebody
    // stands there, it ends before.
    std::vector<engine::Vec2> findWay(engine::Vec2 from, engine::Vec2 to);
    // The middle of a free tile not far from this one, or its own.
    engine::Vec2 freePlaceNear(engine::TileCoord tile) const;

    // The corners of a road, counted from 1, in the order in which monsters walk them.
    const std::vector<engine::Vec2>& road(int line) const;

private:
    std::size_t index(engine::TileCoord tile) const
    {
        return static_cast<std::size_t>(tile.y * columns() + tile.x);
    }

    std::vector<std::uint8_t> open_;  // what each tile costs while nobody stands on it
    std::vector<std::uint8_t> costs_; // and now
    std::vector<std::size_t> taken_;
    std::vector<std::vector<engine::Vec2>> roads_;
    WaySearch search_;
};
