/*
 * Plays the hurt movement and, where the layer allows it, throws the figure about. The state is
 * over when the movement ends or something interrupts it.
 */
#include "game/role/StateHurt.hpp"

#include "game/role/KnockedAbout.hpp"
#include "game/role/RoleSprite.hpp"

using namespace engine;

StateHurt::StateHurt(RoleSprite& role, Event msg) : BaseState(role, std::move(msg))
{
    Armature& body = role.armature();
    if (!body.hasMovement("hurt")) {
        // No end would be reported for a missing movement, and the state would stay for good.
        _done = true;
        return;
    }
    body.play("hurt", false);
    if (!role.getGameLayer().knocksAbout()) return;
    // In the air it holds still, and goes on once it has landed.
    body.setPaused(knockAbout(role, _msg, [&body] { body.setPaused(false); }));
}

void StateHurt::interrupt()
{
    _done = true;
    // It may still be paused in the air, which would freeze whatever comes next.
    _role.armature().setPaused(false);
}

void StateHurt::onMovement(MovementEvent event, const std::string& movement)
{
    if (event != MovementEvent::start && movement == "hurt") _done = true;
}
