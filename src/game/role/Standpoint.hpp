#pragma once

#include "engine/TileLayer.hpp"

#include <optional>

class RoleSprite;
class Skill;

// Where a figure can strike at an enemy from: in reach, in front of him or behind, and in nobody
// else's place.
class Standpoint
{
public:
    Standpoint(const RoleSprite& role, const RoleSprite& enemy);

    bool suits(engine::TileCoord tile) const;
    // The nearest one. Where all are taken, one from which it isn't far to the next that gets free.
    std::optional<engine::TileCoord> find() const;

private:
    const RoleSprite& _role;
    const engine::TileCoord _enemy;
    const Skill* const _skill;
};
