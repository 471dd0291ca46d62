#pragma once

#include "engine/Geometry.hpp"

#include <string>

class RoleSprite;
class Skill;

// Carries a figure's attack from its movement to those it hits.
class SkillHits
{
public:
    explicit SkillHits(RoleSprite& role) : _role(role) {}

    // A blow: the target first, then whoever else is in reach, as many as the skill can hit.
    void attackBySkill(Skill& skill, RoleSprite* target);
    // The skill works without having to hit.
    void attackByBuff(Skill& skill, RoleSprite* target);

    // What the movement fires. `kind` says how it flies and whom it can hit.
    struct Shot
    {
        std::string bullet; // its armature
        int kind = 0;
        std::string bone;
        engine::Vec2 offset;
    };
    void fireBullet(const Shot& shot, Skill& skill, RoleSprite* target);
    void clearBullets();
    // One frame of the bullets that are on their way, after all figures have had theirs.
    void update(double /*seconds*/) {}

private:
    void hit(RoleSprite& target, const Skill& skill);
    void processBuff(RoleSprite& target, const Skill& skill);

    RoleSprite& _role;
};
