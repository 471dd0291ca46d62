#pragma once

#include "game/role/Brain.hpp"

// Most monsters: along the road to the player's headquarters. Whoever strikes them is fought for a
// while.
class RoadWalker : public Brain
{
public:
    explicit RoadWalker(RoleSprite& role);

    void update() override;
    void handleEvent(const Event& event) override;

private:
    void walk();
};
