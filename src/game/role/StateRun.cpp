/*
 * Passes the order on to a RoleMover and runs it until it arrives.
 */
#include "game/role/StateRun.hpp"

#include "game/role/RoleSprite.hpp"

StateRun::StateRun(RoleSprite& role, Event msg)
    : BaseState(role, std::move(msg)),
      _move(role, {.place = _msg.destination,
                   .whom = _msg.follow,
                   .block_wait = _msg.kind->flags.block_wait,
                   .range = _msg.range,
                   .road = _msg.road})
{}

bool StateRun::update(double seconds)
{
    if (!_move.update(seconds)) return false;
    // Whoever follows a living figure isn't done on arrival: he waits, and the mover is asked
    // again at the next update.
    if (!_msg.follow.living()) return true;
    _role.show("idle");
    return false;
}
