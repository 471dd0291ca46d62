#pragma once

#include "game/role/Buff.hpp"

#include <memory>

// What the effects of skills do.
namespace Effects {

// Lets an effect work on a figure: damage at once, all else as a buff that it carries from now on.
void apply(RoleSprite& caster, RoleSprite& target, const SkillEffect& effect);

} // namespace Effects
