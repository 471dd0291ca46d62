#pragma once

#include "engine/TileLayer.hpp"

#include <optional>

class RoleSprite;
class Skill;
class WalkMap;

// Where a figure can strike at an enemy from: in reach, in front of him or behind, and in nobody
// else's place.
class Standpoint
{
public:
    Standpoint(const RoleSprite& role, const RoleSprite& enemy);

    // Whether somebody who comes by should stay there: nobody hides another.
    bool isGood(engine::TileCoord tile) const;
    // Where there is most room before and behind, and of those the nearest. Where all are taken,
    // one from which it isn't far to the next that gets free.
    std::optional<engine::TileCoord> find() const;

private:
    bool suits(engine::TileCoord tile) const;
    int freeRows(engine::TileCoord tile) const;

    const RoleSprite& _role;
    const engine::TileCoord _enemy;
    const WalkMap& _map;
    const Skill* const _skill;
};
