#pragma once

#include "game/role/Blow.hpp"

struct SkillEffect;

// What the effects of skills do.
namespace Effects {

// Lets one effect of a skill work on a figure: damage at once, most else as a buff that it carries
// from now on. The pet's skill comes this way as well.
void apply(Blow& blow, RoleSprite& target, const SkillEffect& effect);

} // namespace Effects
