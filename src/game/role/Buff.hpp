#pragma once

#include "game/role/RoleRef.hpp"
#include "game/role/Skill.hpp"

// An effect that lasts. It begins on the first tick of the figure that carries it.
class Buff
{
public:
    Buff(RoleSprite* caster, RoleSprite& target, const SkillEffect& effect);
    virtual ~Buff() = default;
    Buff(const Buff&) = delete;

    // One frame. Returns whether it has ended.
    bool update(double now);
    // Ends it before its time.
    void exit();

    // What is left of a damage that its figure is about to take.
    virtual int filter(RoleSprite* /*attacker*/, int amount) { return amount; }
    virtual bool isInvincible() const { return false; }

    const SkillEffect& effect() const { return _effect; }
    RoleSprite* caster() const { return _caster.get(); }

protected:
    virtual void onStart() {}
    virtual void onTick() {} // every second
    virtual void onEnd() {}
    // Whether it has done all that it could, as a shield that has taken its fill.
    virtual bool spent() const { return false; }

    RoleSprite& _target;

private:
    RoleRef _caster;
    const SkillEffect _effect;
    double _start_time;
    double _nextTick;
    bool _initialized = false;
};
