/*
 * Finds owned pets and raises their mood up to a fixed maximum.
 */
#include "game/player/PetInfo.hpp"

#include "game/common/Consts.hpp"
#include "game/common/Find.hpp"

#include <algorithm>

PlayerPetInfo* PetInfo::getPet(int id)
{
    // The row key 30012 and the id 12 both lead to pet 12, as 30012 % 10000 is 12. Pet ids must
    // therefore stay below 10000.
    return findIn(ownPetList, id % 10000);
}

void PetInfo::addPetMood(int id, int amount)
{
    if (PlayerPetInfo* const pet = getPet(id))
        pet->setMood(std::min(pet->mood + amount, Consts::petItemMaxMood));
}
