#pragma once

#include "game/role/RoleSprite.hpp"

// A mercenary, or the player's headquarters.
class SlaveSprite : public RoleSprite
{
public:
    SlaveSprite(GameLayer& layer, RoleData data, Consts::AIType::Value ai = Consts::AIType::Slave)
        : RoleSprite(layer, std::move(data), Consts::RoleType::Slave, ai)
    {}
};
