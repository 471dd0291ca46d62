#pragma once

#include "game/role/RoleSprite.hpp"

// The hero that the player leads.
class HeroSprite : public RoleSprite
{
public:
    HeroSprite(GameLayer& layer, RoleData data)
        : RoleSprite(layer, std::move(data), Consts::RoleType::Hero, Consts::AIType::Player)
    {}
};
