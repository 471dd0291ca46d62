#pragma once

class RoleSprite;

// Lets the player send his hero at a figure by a tap on it, wherever he may send him about.
void takeTaps(RoleSprite& role);
