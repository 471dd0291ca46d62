#pragma once

class RoleSprite;

// What a figure has lost or gained rises over it, in front of everybody: white, larger and yellow
// for critical hits, green for healing.
void showNumber(const RoleSprite& role, int amount, bool critical);
