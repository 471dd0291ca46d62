#pragma once

#include "game/role/Invader.hpp"

// Other players' heroes and those who fight like them: to the middle of the field, and at whoever
// is near.
class LaneMonster : public Invader
{
public:
    explicit LaneMonster(RoleSprite& role);

    void update() override;

private:
    double _sets_out;
};
