#pragma once

#include "engine/Armature.hpp"
#include "game/role/Events.hpp"

// Something that a figure is doing, from the event that led to it.
class BaseState
{
public:
    BaseState(RoleSprite& role, Event msg) : _msg(std::move(msg)), _role(role) {}
    virtual ~BaseState() = default;
    BaseState(const BaseState&) = delete;

    // One frame. Returns whether it is over.
    virtual bool update(double /*seconds*/) { return false; }
    // Another state covers it or takes its place.
    virtual void interrupt() {}
    // The state that covered this one is over.
    virtual void resume() {}
    virtual int getPriority() const { return _msg.rank; }

    // What the figure's armature says while this is what it does.
    virtual void onMovement(engine::MovementEvent, const std::string& /*movement*/) {}
    virtual void onFrame(const engine::FrameEvent&) {}

    const Event& msg() const { return _msg; }
    StateType type() const { return _msg.kind->toState; }

protected:
    Event _msg;
    RoleSprite& _role;
};
