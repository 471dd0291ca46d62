#pragma once

#include "game/role/Brain.hpp"

// A mercenary: he fights whoever is near while his hero is, storms what his hero storms, and
// otherwise keeps to his place behind him.
class MercenaryBrain : public Brain
{
public:
    using Brain::Brain;

    void update() override;

private:
    void returnToPlace(RoleSprite& hero);

    int check_time = 0; // thoughts without anything to do
};
