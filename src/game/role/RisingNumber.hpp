#pragma once

#include "engine/Geometry.hpp"

class RoleSprite;

// A place above a figure, as the battlefield counts it, but never so high that it is off the screen
// or under the buttons: some bosses are taller than that.
engine::Vec2 placeAbove(const RoleSprite& role, engine::Vec2 above);

// What a figure has lost or gained rises over it, in front of everybody: white, larger and yellow
// for critical hits, green for healing.
void showNumber(const RoleSprite& role, int amount, bool critical);
