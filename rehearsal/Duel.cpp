/*
 * Adds up health over a side, so the fallen count towards the full amount but not towards what is
 * left.
 */
#include "rehearsal/Duel.hpp"

#include "game/role/RoleSprite.hpp"

double Duel::healthOf(const std::vector<const RoleSprite*>& side)
{
    double left = 0;
    double full = 0;
    for (const RoleSprite* const one : side) {
        full += one->getBaseHP();
        if (!one->isDead()) left += one->getCurrentHP();
    }
    return left / full;
}
