#include "game/role/LaneMonster.hpp"

#include "game/role/RoleSprite.hpp"

static constexpr int sightWidth = 40; // in tiles
static constexpr int sightHeight = 20;
static constexpr double gathers = 2; // seconds before it sets out

LaneMonster::LaneMonster(RoleSprite& role)
    : Invader(role),
      _sets_out(role.getGameLayer().time() + gathers)
{}

void LaneMonster::update()
{
    const GameLayer& layer = _role.getGameLayer();
    if (RoleSprite* const enemy = _role.findTheNearestEnemy(sightWidth, sightHeight)) {
        if (layer.getFightState()) fight(enemy);
        return;
    }
    const RoleSprite* const ours = layer.getMonsterEntry();
    const RoleSprite* const theirs = layer.getHeroEntry();
    if (!ours || !theirs || layer.time() < _sets_out || !_role.getFSM().is(StateType::Idle)) return;
    const engine::Vec2 middle{(ours->x() + theirs->x()) / 2, theirs->y()};
    if (length(middle - _role.position()) > 96) _role.moveTo({.destination = middle});
}
