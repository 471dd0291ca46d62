#pragma once

#include "game/role/Events.hpp"

#include <functional>

// Throws a figure up in an arc, or down from the air, away from its attacker. `landed` hears when
// it lies on the ground again. Returns false if there is nothing to be done: it wasn't thrown, or
// it is on the ground already.
bool knockAbout(RoleSprite& role, const Event& msg, std::function<void()> landed);
