#pragma once

#include "game/battle/StagePlan.hpp"
#include "game/role/RoleSprite.hpp"

#include <algorithm>

// What one side defends: a building, or a goddess in its place. Its hit points are counted here and
// nowhere else; a blow takes one.
class Headquarters
{
public:
    Headquarters(const define::Headquarters& plan, std::shared_ptr<RoleSprite> figure)
        : _sprite(std::move(figure)),
          _hp(plan.hp),
          _max(plan.hp)
    {
        _sprite->setPosition(rectOf(plan.location).middle());
    }

    const std::shared_ptr<RoleSprite>& sprite() const { return _sprite; }
    int hp() const { return _hp; }
    int maxHp() const { return _max; }
    void lose(int points) { _hp = std::max(_hp - points, 0); }
    bool fallen() const { return _hp <= 0; }

private:
    std::shared_ptr<RoleSprite> _sprite;
    int _hp;
    int _max;
};
