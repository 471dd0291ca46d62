#pragma once

#include "game/role/BaseState.hpp"

// A figure that was hit flinches, or is thrown through the air.
class StateHurt : public BaseState
{
public:
    static constexpr StateType stateType = StateType::Hurt;
    StateHurt(RoleSprite& role, Event msg);

    bool update(double) override { return _done; }
    void interrupt() override;
    void onMovement(engine::MovementEvent event, const std::string& movement) override;

private:
    bool _done = false;
};
