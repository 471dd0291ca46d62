#pragma once

#include "game/role/BaseState.hpp"

// What a figure does when there is nothing to do. It stays below all else.
class StateIdle : public BaseState
{
public:
    static constexpr StateType stateType = StateType::Idle;
    using BaseState::BaseState;

    bool update(double seconds) override;
};
