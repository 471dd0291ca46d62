#pragma once

#include "game/role/BaseState.hpp"

#include <memory>
#include <vector>

// What a figure does, and what it will go back to afterwards. Only the state on top runs.
class StackFSM
{
public:
    explicit StackFSM(RoleSprite& role) : _role(role) {}

    // Whether an event may interrupt what is being done.
    bool accepts(const Event& event) const;
    // Does what the event asks for.
    void follow(const Event& event);

    // Returns whether the state on top is over. Whoever asked takes it off.
    bool update(double seconds);
    void popState();
    // Forgets them all; none is told.
    void clearState();

    bool hasState() const { return !_states.empty(); }
    BaseState* currentState() const { return hasState() ? _states.back().get() : nullptr; }
    bool is(StateType type) const { return hasState() && currentState()->type() == type; }
    // The topmost of its kind.
    BaseState* getRecentState(StateType type) const;
    template <class State>
    State* getRecent() const
    {
        return static_cast<State*>(getRecentState(State::stateType));
    }

private:
    void pushState(const Event& event);

    RoleSprite& _role;
    std::vector<std::unique_ptr<BaseState>> _states;
    // A state may be taken off by what itself has caused. It goes when it surely no longer runs.
    std::vector<std::unique_ptr<BaseState>> _gone;
};
