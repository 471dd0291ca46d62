#pragma once

#include "game/role/Invader.hpp"

// Most monsters: along the road to the player's headquarters. Whoever strikes them is fought for a
// while.
class RoadWalker : public Invader
{
public:
    explicit RoadWalker(RoleSprite& role);

    void update() override;
    void handleEvent(const Event& event) override;
};
