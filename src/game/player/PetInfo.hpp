#pragma once

#include "PetRecords.pb.h"
#include "game/player/PlayerPetInfo.hpp"

#include <map>

// All pets: those that the player owns, and those that can still be summoned.
class PetInfo
{
public:
    int ownPetNum = 0;
    int summon_total = 0;                    // materials that one summoning takes
    std::map<int, PlayerPetInfo> ownPetList; // by pet id
    std::map<int, pb::PetPB> nullPetList;
    pb::PetPB summon_Success_petInfo; // the one that came last

    // Pets that the list does not name stay.
    template <class Pets>
    void setOwnPetList(const Pets& pets)
    {
        ownPetNum = pets.size();
        for (const pb::PetPB& pet : pets) addPet(pet);
    }
    template <class Pets>
    void setNullPetList(const Pets& pets)
    {
        nullPetList.clear();
        for (const pb::PetPB& pet : pets) nullPetList[pet.pet_id()] = pet;
    }
    void addPet(const pb::PetPB& pet) { ownPetList[pet.pet_id()].update(pet); }

    // Asked with a pet's id, or with the key of its row, which begins with its star.
    PlayerPetInfo* getPet(int id);
    const std::map<int, PlayerPetInfo>& getPetList() const { return ownPetList; }
    void addPetMood(int id, int amount);
};
