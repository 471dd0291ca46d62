#pragma once

#include "engine/Armature.hpp"
#include "game/role/RoleRef.hpp"

// The ring under the enemy whom the player's hero fights.
class TargetMarker
{
public:
    // As it stands now. A hero whom his player sends away has none.
    void update(const RoleSprite& hero);

private:
    RoleRef _target;
    std::shared_ptr<engine::Node> _ring;
};
