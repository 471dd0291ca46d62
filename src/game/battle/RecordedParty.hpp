#pragma once

// The camp battle and the tower's ladder describe a player by the same names, in records of their
// own: the main hero, the mercenaries and the pet.

#include "BagRecords.pb.h"
#include "FightRecords.pb.h"
#include "game/App.hpp"
#include "game/battle/Party.hpp"
#include "game/player/GameData.hpp"
#include "game/player/PetInfo.hpp"

#include <vector>

// Cards that the definitions don't know are left out.
template <class Player>
std::vector<pb::FightCardPB> troupeOf(const Player& player)
{
    pb::FightCardPB main;
    main.set_card_type(player.card_type());
    main.set_star(player.star());
    main.set_level(player.level());
    main.set_id(player.id());
    *main.mutable_card_equip() = player.card_equip();
    std::vector<pb::FightCardPB> troupe{main};
    troupe.insert(troupe.end(), player.join_cards().begin(), player.join_cards().end());
    std::erase_if(troupe, [](const pb::FightCardPB& card) {
        return !app.GameData->cards.find(define::Card::id(card.star(), card.card_type()));
    });
    return troupe;
}

// The player's own side, as the record describes it.
template <class Player>
Party partyOf(const Player& player)
{
    Party party;
    for (const pb::FightCardPB& card : troupeOf(player)) party.cards.emplace_back().update(card);
    for (const pb::FightCardPB& card : player.join_cards())
        party.slaves.push_back(card.card_type());
    if (const int pet = player.join_pet().pet_id())
        party.pet = app.GameSession->getPetInfo().getPet(pet);
    party.petFights = party.pet != nullptr;
    return party;
}

// The record as it is sent back. The server knows no pet 0, so none is named.
template <class Player>
Player withoutNoPet(Player player)
{
    if (player.join_pet().pet_id() == 0) player.clear_join_pet();
    return player;
}
