#pragma once

#include "game/role/Brain.hpp"

// What all monsters do that are after the player's headquarters.
class Invader : public Brain
{
protected:
    using Brain::Brain;

    // Along the road of its wave.
    void walk();
    // Whether it has got in, and is gone.
    bool enters();
    // Fights somebody for some seconds.
    void fight(const RoleRef& enemy);

    static constexpr double patience = 3;
};
