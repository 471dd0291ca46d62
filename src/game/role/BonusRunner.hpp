#pragma once

#include "game/role/Invader.hpp"

// Carries coins along the road, and never fights for them.
class BonusRunner : public Invader
{
public:
    explicit BonusRunner(RoleSprite& role) : Invader(role) { walk(); }

    void update() override { enters(); }
};
