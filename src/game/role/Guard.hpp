#pragma once

#include "game/role/Invader.hpp"

// Stays where it is until somebody comes near, and then goes for him.
class Guard : public Invader
{
public:
    using Invader::Invader;

    void update() override;
};
