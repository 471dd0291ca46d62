#pragma once

#include "engine/Armature.hpp"
#include "game/role/Events.hpp"

// Plays a figure's movements, and whatever some heroes add to theirs.
class HeroSkillAnimation
{
public:
    explicit HeroSkillAnimation(RoleSprite& role) : _role(role) {}

    void play(const std::string& movement, const Event& msg);
    // Returns whether it has done all that was to be done.
    bool onFrame(const engine::FrameEvent&) { return false; }
    void onMovement(engine::MovementEvent, const std::string& /*movement*/) {}
    void update(double /*seconds*/) {}

private:
    RoleSprite& _role;
};
