#pragma once

#include "game/role/BaseState.hpp"
#include "game/role/RoleMover.hpp"

// On the way to a place, or after somebody, for as long as there is nothing better to do.
class StateRun : public BaseState
{
public:
    static constexpr StateType stateType = StateType::Run;
    StateRun(RoleSprite& role, Event msg);

    bool update(double seconds) override;
    void interrupt() override { _move.interrupt(); }
    void resume() override { _move.resume(); }

private:
    RoleMover _move;
};
