/*
 * Turns a figure's AI type into the Brain that thinks for it, so that whoever holds the result
 * needs only update() and handleEvent() and not the concrete classes.
 */
#include "game/role/BonusRunner.hpp"
#include "game/role/CityWanderer.hpp"
#include "game/role/Guard.hpp"
#include "game/role/LaneMonster.hpp"
#include "game/role/MercenaryBrain.hpp"
#include "game/role/PlayerBrain.hpp"
#include "game/role/RoadWalker.hpp"
#include "game/role/RoleSprite.hpp"
#include "game/role/TouchAttacker.hpp"

std::unique_ptr<Brain> createBrain(RoleSprite& role)
{
    using namespace Consts::AIType;
    switch (role.getAIType()) {
    case Passive:
    // The boss types think just as their plain counterparts do; the difference between them isn't
    // made here.
    case PassiveBoss: return std::make_unique<RoadWalker>(role);
    case Active:
    case ActiveBoss: return std::make_unique<Guard>(role);
    case Invisible: return std::make_unique<TouchAttacker>(role);
    case PVEMonster:
    case PVPMonster: return std::make_unique<LaneMonster>(role);
    case BonusMonster: return std::make_unique<BonusRunner>(role);
    case Player: return std::make_unique<PlayerBrain>(role);
    case Slave: return std::make_unique<MercenaryBrain>(role);
    case PlayerNPC: return std::make_unique<CityWanderer>(role);
    case MonsterHQ:
    case HeroHQ: return nullptr;
    }
    // A type that no case names gets no brain either, so a caller has to expect null.
    return nullptr;
}
