#pragma once

#include "game/role/Skill.hpp"

#include <memory>
#include <vector>

class RoleSprite;

// The skills that a hero casts by himself: up to two, in turns when both are ready.
class AutoSkills
{
public:
    explicit AutoSkills(RoleSprite& role) : _role(role) {}

    void set(std::vector<std::shared_ptr<Skill>> skills) { _skills = std::move(skills); }
    std::shared_ptr<Skill> skill(int slot) const; // 1 or 2

    // One frame.
    void update();
    // In the next frame, whenever it would have looked.
    void lookAtOnce() { _wait = 0; }
    // The one whose turn it is, or nothing.
    std::shared_ptr<Skill> next() const;
    // What he strikes with at an enemy that his player has tapped: one of them, if it is ready.
    std::shared_ptr<Skill> takeForTap();

private:
    std::shared_ptr<Skill> usable(int slot) const;

    RoleSprite& _role;
    std::vector<std::shared_ptr<Skill>> _skills;
    std::shared_ptr<Skill> last_auto_skill;
    int _wait = 0; // frames until it looks for somebody again
};
