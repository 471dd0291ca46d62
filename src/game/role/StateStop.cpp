/*
 * Holds a figure still by setting the same frame at each update.
 */
#include "game/role/StateStop.hpp"

#include "game/role/RoleSprite.hpp"

StateStop::StateStop(RoleSprite& role, Event msg)
    : BaseState(role, std::move(msg)),
      _start_time(role.getGameLayer().time())
{}

bool StateStop::update(double)
{
    const bool thrown = _role.armature().y() > 0; // and comes down as it was struck
    constexpr int struck = 4;
    _role.show(thrown ? "hurt" : "idle");
    // Frame 4 of the hurt movement in the air, the first idle one on the ground.
    _role.armature().goTo(thrown ? struck : 0);
    const double passed = _role.getGameLayer().time() - _start_time;
    // Without a duration only end() finishes it.
    return _done || (_msg.duration && passed > *_msg.duration);
}

void StateStop::interrupt()
{
    _role.show("idle");
}
