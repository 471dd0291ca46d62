#pragma once

#include "game/role/Bullet.hpp"

#include <memory>
#include <string>
#include <vector>

class Skill;

// Carries a figure's attack from its movement to those it hits.
class SkillHits
{
public:
    explicit SkillHits(RoleSprite& role) : _role(role) {}

    // A blow: the target first, then whoever else is in reach, as many as the skill can hit.
    void attackBySkill(Skill& skill, RoleSprite* target, const Knock& knock);
    // The skill works without having to hit.
    void attackByBuff(Skill& skill, RoleSprite* target);
    // The skill has hit `target`: damage, effects and what the victim does.
    void land(RoleSprite& target, const Skill& skill, const Knock& knock);

    // What the movement fires.
    struct Shot
    {
        std::string bullet; // its armature
        int kind = 0;       // how it goes and whom it hits, 1 to 8
        std::string bone;   // where it comes from
        engine::Vec2 offset;
        Knock knock;
    };
    void fireBullet(const Shot& shot, const std::shared_ptr<Skill>& skill, RoleSprite* target);
    void clearBullets();
    // One frame of the bullets that are on their way, after all figures have had theirs.
    void update(double seconds);

private:
    // The target, if it can be hit, and then all others that are in reach.
    std::vector<RoleSprite*> inReach(const Skill& skill, RoleSprite* target) const;
    void processBuff(RoleSprite& target, const Skill& skill, const Knock& knock);
    std::vector<RoleSprite*> recipients(RoleSprite& target, const Skill& skill) const;

    engine::Vec2 placeOf(const std::string& bone) const;
    void throwAhead(const Shot& shot, const std::shared_ptr<Skill>& skill, RoleSprite* target);
    void strikeAll(const Shot& shot, const std::shared_ptr<Skill>& skill, RoleSprite* target);
    void strikeOne(const Shot& shot, const std::shared_ptr<Skill>& skill, RoleSprite& target);
    void showAt(const Shot& shot, const std::shared_ptr<Skill>& skill, engine::Vec2 place);

    RoleSprite& _role;
    std::vector<std::shared_ptr<Bullet>> _bullets; // that end with the attack
};
