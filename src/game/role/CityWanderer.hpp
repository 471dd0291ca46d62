#pragma once

#include "game/role/Brain.hpp"

// Another player in the city: he strolls from one of its people to the next, and stays a while with
// each.
class CityWanderer : public Brain
{
public:
    using Brain::Brain;

    void update() override;

private:
    int _idle = 0;
};
