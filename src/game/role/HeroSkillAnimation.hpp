#pragma once

#include "engine/Armature.hpp"
#include "game/role/Events.hpp"

// Plays a figure's movements with their sounds, and whatever some heroes add to theirs: something
// thrown, gold, or steps that carry the whole figure along.
class HeroSkillAnimation
{
public:
    explicit HeroSkillAnimation(RoleSprite& role) : _role(role) {}

    void play(const std::string& movement, const Event& msg);
    // Returns whether it has done all that was to be done.
    bool onFrame(const engine::FrameEvent&) { return false; }
    void onMovement(engine::MovementEvent event, const std::string& movement);
    void update();

private:
    void sound();
    void follow();
    void stand();

    RoleSprite& _role;
    std::string _movement; // while it plays
    int _soundFrame = 0;   // that is still to come
    // Where the root bone was last, while it carries the figure along.
    std::optional<float> _root;
};
