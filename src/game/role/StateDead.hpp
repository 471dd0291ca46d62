#pragma once

#include "game/role/BaseState.hpp"

// The last one. When it is over, nothing can happen to the figure any more.
class StateDead : public BaseState
{
public:
    static constexpr StateType stateType = StateType::Dead;
    StateDead(RoleSprite& role, Event msg);

    bool update(double seconds) override;
    void onMovement(engine::MovementEvent event, const std::string& movement) override;

private:
    bool _really_dead = false;
    bool _told = false;
};
