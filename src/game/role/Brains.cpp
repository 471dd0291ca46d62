#include "game/role/PlayerBrain.hpp"
#include "game/role/RoadWalker.hpp"
#include "game/role/RoleSprite.hpp"

std::unique_ptr<Brain> createBrain(RoleSprite& role)
{
    using namespace Consts::AIType;
    switch (role.getAIType()) {
    case Player:
    case Slave: return std::make_unique<PlayerBrain>(role);
    case MonsterHQ:
    case HeroHQ: return nullptr;
    default: return std::make_unique<RoadWalker>(role);
    }
}
