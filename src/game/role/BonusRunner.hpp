#pragma once

#include "game/role/Invader.hpp"
#include "game/role/RoleSprite.hpp"

// Carries coins along the road, and never fights for them.
class BonusRunner : public Invader
{
public:
    explicit BonusRunner(RoleSprite& role) : Invader(role) { walk(); }

    void update() override
    {
        if (!enters() && _role.getFSM().is(StateType::Idle))
            walk(); // blows may have thrown it aside
    }
};
