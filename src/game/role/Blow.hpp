#pragma once

#include "game/role/Events.hpp"

class PlayerPetInfo;

// A skill on its way to somebody: who sends it, and what it does besides its effects.
struct Blow
{
    RoleSprite* caster = nullptr;       // nobody if it is the player's pet,
    const PlayerPetInfo* pet = nullptr; // which nobody can strike back at
    bool heavy = false;                 // more than a normal attack
    Knock knock{};
    int dealt = 0; // so far, to the one it has reached
};
