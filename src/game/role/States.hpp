#pragma once

#include "game/role/BaseState.hpp"

#include <memory>

// The state that an event leads to.
std::unique_ptr<BaseState> createState(RoleSprite& role, const Event& event);
