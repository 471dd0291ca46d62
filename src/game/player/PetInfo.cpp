#include "game/player/PetInfo.hpp"

#include "game/common/Consts.hpp"

#include <algorithm>

PlayerPetInfo* PetInfo::getPet(int id)
{
    const auto owned = ownPetList.find(id % 10000);
    return owned == ownPetList.end() ? nullptr : &owned->second;
}

void PetInfo::addPetMood(int id, int amount)
{
    if (PlayerPetInfo* const pet = getPet(id))
        pet->setMood(std::min(pet->mood + amount, Consts::petItemMaxMood));
}
