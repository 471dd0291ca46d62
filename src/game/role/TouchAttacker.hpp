#pragma once

#include "game/role/Brain.hpp"

// Stands still and strikes at whoever steps on it.
class TouchAttacker : public Brain
{
public:
    using Brain::Brain;

    void update() override;
};
