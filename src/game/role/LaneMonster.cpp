/*
 * Fights enemies in sight and otherwise walks to the lane's goal, two seconds after it was made at
 * the earliest.
 */
#include "game/role/LaneMonster.hpp"

#include "game/role/RoleSprite.hpp"

static constexpr int laneSightWidth = 40; // in tiles
static constexpr int laneSightHeight = 20;
static constexpr float closeToGoal = 96;
static constexpr double gathers = 2; // seconds before it sets out

LaneMonster::LaneMonster(RoleSprite& role)
    : Invader(role),
      _sets_out(role.getGameLayer().time() + gathers)
{}

void LaneMonster::update()
{
    const GameLayer& layer = _role.getGameLayer();
    if (RoleSprite* const enemy = _role.findTheNearestEnemy(laneSightWidth, laneSightHeight)) {
        // Before the fight begins, an enemy in sight only keeps it from setting out.
        if (layer.getFightState()) fight(enemy);
        return;
    }
    // Asking for Idle keeps a walk under way from being ordered anew at each update.
    if (layer.time() < _sets_out || !_role.getFSM().is(StateType::Idle)) return;
    const engine::Vec2 goal = layer.laneGoal();
    if (length(goal - _role.position()) > closeToGoal) _role.moveTo({.destination = goal});
}
