/*
 * Makes the state that an event's kind names in toState. Each state gets its own copy of the event
 * as its order, so the caller's may go.
 */
#include "game/role/States.hpp"

#include "game/role/StateAttack.hpp"
#include "game/role/StateDead.hpp"
#include "game/role/StateHurt.hpp"
#include "game/role/StateIdle.hpp"
#include "game/role/StateRun.hpp"
#include "game/role/StateStop.hpp"

std::unique_ptr<BaseState> createState(RoleSprite& role, const Event& event)
{
    switch (event.kind->toState) {
    case StateType::Idle: return std::make_unique<StateIdle>(role, event);
    case StateType::Run: return std::make_unique<StateRun>(role, event);
    case StateType::Attack: return std::make_unique<StateAttack>(role, event);
    case StateType::Hurt: return std::make_unique<StateHurt>(role, event);
    case StateType::Stop: return std::make_unique<StateStop>(role, event);
    case StateType::Dead: return std::make_unique<StateDead>(role, event);
    }
    // Reached only by a value that none of the cases names. A new StateType needs a case above.
    throw engine::Error("there is no such state");
}
