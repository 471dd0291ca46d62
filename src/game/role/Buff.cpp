/*
 * Runs the life of one lasting effect: the start on its first frame, then the ticks, then the end.
 */
#include "game/role/Buff.hpp"

#include "game/role/RoleSprite.hpp"

Buff::Buff(RoleSprite* caster, RoleSprite& target, const SkillEffect& effect)
    : _target(target),
      _caster(caster),
      _effect(effect),
      _start_time(target.getGameLayer().time()),
      _nextTick(_start_time + 1)
{}

bool Buff::update(double now)
{
    if (!_initialized) {
        _initialized = true;
        onStart();
    }
    if (now >= _nextTick) {
        _nextTick += 1;
        onTick();
    }
    // The tick comes first: with a duration of 3, the first frame past 3 seconds can still give
    // the third tick before it ends. Without a duration, only exit() ends it.
    if (!_effect.duration) return false;
    if (now <= _start_time + *_effect.duration && !spent()) return false;
    exit();
    return true;
}

void Buff::exit()
{
    if (_initialized) onEnd();
    _initialized = false;
}
