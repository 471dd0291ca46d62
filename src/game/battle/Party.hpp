#pragma once

#include "game/player/FightCard.hpp"
#include "game/player/PlayerPetInfo.hpp"

#include <vector>

struct LineUp;

// The heroes, mercenaries and the pet that the player takes into a fight.
struct Party
{
    std::vector<FightCard> cards; // everybody, in the order in which the server hears of them
    std::vector<int> slaves;      // the mercenaries by their places
    PlayerPetInfo* pet = nullptr;
    bool petFights = false; // and is in the mood for it

    static Party ofCampaign();
    static Party ofArena();
    static Party ofHell(const LineUp& lineUp);

    // Names the pet in a message, if it comes along.
    template <class Message>
    void addPet(Message& message) const
    {
        if (!petFights) return;
        message.mutable_join_pet()->set_pet_id(pet->pet_id);
        message.mutable_join_pet()->set_star(pet->star);
        message.mutable_join_pet()->set_pid(pet->pid);
    }
};
