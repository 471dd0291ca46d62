/*
 * Halts a figure until the order's time is up or end() is called, which shows at the next update.
 */
#pragma once

#include "game/role/BaseState.hpp"

// Stunned: it stands as if frozen.
class StateStop : public BaseState
{
public:
    static constexpr StateType stateType = StateType::Stop;
    StateStop(RoleSprite& role, Event msg);

    bool update(double seconds) override;
    void interrupt() override;
    void end() { _done = true; }

private:
    double _start_time;
    bool _done = false;
};
