#pragma once

#include "game/role/Buff.hpp"

#include <memory>

// What an effect does that lasts, or nothing for one that isn't known.
std::shared_ptr<Buff> createBuff(RoleSprite* caster, RoleSprite& target, const SkillEffect& effect);
