#pragma once

#include "game/role/RoleSprite.hpp"

// Whom the player fights: monsters, their headquarters, and other players' heroes.
class MonsterSprite : public RoleSprite
{
public:
    // Most think as their row says.
    MonsterSprite(GameLayer& layer, RoleData data, std::optional<Consts::AIType::Value> ai = {})
        : RoleSprite(layer, data, Consts::RoleType::Monster, ai.value_or(thinksAs(*data.row)))
    {}

private:
    static Consts::AIType::Value thinksAs(const define::Card& row)
    {
        const int type = row.extra_monster ? row.extra_monster->mst_type.value_or(1) : 1;
        return static_cast<Consts::AIType::Value>(type);
    }
};
