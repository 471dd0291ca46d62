#pragma once

#include "game/role/RoleSprite.hpp"

// Belongs to nobody: the gate and the core that both sides fight over.
class NeutralSprite : public RoleSprite
{
public:
    NeutralSprite(GameLayer& layer, RoleData data, Consts::AIType::Value ai)
        : RoleSprite(layer, std::move(data), Consts::RoleType::Neutral, ai)
    {}
};
