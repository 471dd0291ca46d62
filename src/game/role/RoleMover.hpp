#pragma once

#include "engine/Geometry.hpp"
#include "game/role/RoleRef.hpp"

#include <optional>
#include <vector>

class WalkMap;

// Walks a figure tile by tile, to a place or after somebody, frame by frame and without a stop
// between two tiles.
class RoleMover
{
public:
    struct Goal
    {
        std::optional<engine::Vec2> place{};
        RoleRef whom{};                     // he is stopped in front of
        std::optional<double> block_wait{}; // seconds to stand where there is no way
        std::optional<float> range{};       // near enough
        bool road = false;                  // by the road of its wave
    };

    RoleMover(RoleSprite& role, Goal goal) : _role(role), _goal(std::move(goal)) {}

    // Returns whether the walk is over.
    bool update(double seconds);
    void interrupt();
    void resume() { _path.clear(); }

private:
    std::optional<engine::Vec2> whereTo() const;
    bool plan(engine::Vec2 to);
    void walk(double seconds);
    bool arrive(engine::Vec2 at);
    bool rest(bool over);

    RoleSprite& _role;
    Goal _goal;
    std::vector<engine::Vec2> _path; // the next step comes last
    engine::Vec2 _planned;           // where it leads
    double _planAgain = 0;
    double _blockedUntil = 0;
};
