#include "game/role/Formula.hpp"

#include "game/common/Random.hpp"
#include "rules/definitions/Card.hpp"

double Formula::getRoleBaseHP(const define::Card& role, int level)
{
    const double growth = role.multi_hp * 1.5;
    return Random::draw(role.base_hp) + growth / 5 * level * level + growth * level;
}
