#pragma once

#include "engine/Geometry.hpp"
#include "engine/TileLayer.hpp"
#include "game/role/RoleRef.hpp"

#include <optional>
#include <vector>

// Walks a figure to a place, along its road, or to where it can strike at somebody, frame by frame
// and without a stop at corners. Nobody comes to rest in another.
class RoleMover
{
public:
    struct Goal
    {
        std::optional<engine::Vec2> place{};
        RoleRef whom{};
        std::optional<double> block_wait{}; // seconds to stand where there is no way
        std::optional<float> range{};       // near enough
        bool road = false;                  // by the road of its wave
    };

    RoleMover(RoleSprite& role, Goal goal) : _role(role), _goal(std::move(goal)) {}

    // Returns whether it is there: at its place for good, or in reach of somebody for now.
    bool update(double seconds);
    void interrupt();
    void resume() { _path.clear(); }

private:
    bool chase(RoleSprite& whom, double seconds);
    bool go(double seconds);
    std::optional<engine::Vec2> corner() const;
    engine::Vec2 placeToStand();
    void plan(engine::TileCoord tile, engine::Vec2 to);
    void stopOn(engine::TileCoord tile);
    void walk(double seconds);
    bool isStepAside(engine::Vec2 way, float tile) const;
    bool rest(bool there);

    RoleSprite& _role;
    Goal _goal;
    std::vector<engine::Vec2> _path; // the next corner comes last
    engine::TileCoord _end;          // the tile that it leads to
    engine::TileCoord _planned;      // where he was then whom it goes after
    double _planAgain = 0;
    double _blockedUntil = 0;
};
