#include "game/role/StateStop.hpp"

#include "game/role/RoleSprite.hpp"

StateStop::StateStop(RoleSprite& role, Event msg)
    : BaseState(role, std::move(msg)),
      _start_time(role.getGameLayer().time())
{}

bool StateStop::update(double)
{
    _role.show("idle");
    _role.armature().goTo(0);
    const double passed = _role.getGameLayer().time() - _start_time;
    return _done || (_msg.duration && passed > *_msg.duration);
}

void StateStop::interrupt()
{
    _role.show("idle");
}
