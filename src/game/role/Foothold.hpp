#pragma once

#include "engine/TileLayer.hpp"

#include <optional>

class RoleSprite;

// The ground that a figure takes: where it stands or, on its way to a place, that place already, so
// that no two go for the same one. Those who walk pass each other.
class Foothold
{
public:
    explicit Foothold(RoleSprite& role) : _role(role) {}

    // Takes the tile under a figure that stands. The dead take none.
    void update();
    void take(engine::TileCoord tile);
    // Whether nobody else has the ground that it stands on.
    bool hasRoom();
    // So that it isn't in its own way when it looks for another place.
    void leave();

private:
    RoleSprite& _role;
    std::optional<engine::TileCoord> _tile;
};
