#pragma once

#include "game/role/Buff.hpp"

#include <memory>
#include <vector>

// What works on a figure at the moment.
class Buffs
{
public:
    explicit Buffs(RoleSprite& role) : _role(role) {}

    void update();
    // Takes the place of one that does the same, and gives way to a stronger one of its group.
    void applyBuff(std::shared_ptr<Buff> buff);
    // What is left of a damage after shields, and what it costs the attacker.
    int filter(RoleSprite* attacker, int amount);
    bool isInvincible() const;
    bool has(const std::string& effect) const;
    void end(const std::string& effect);
    void clear();

private:
    RoleSprite& _role;
    std::vector<std::shared_ptr<Buff>> _buff; // in the order in which they came
};
