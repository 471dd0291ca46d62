#include "game/role/HeroSkillAnimation.hpp"

#include "game/role/RoleSprite.hpp"

void HeroSkillAnimation::play(const std::string& movement, const Event&)
{
    if (_role.armature().hasMovement(movement)) _role.armature().play(movement);
}
