/*
 * Puts together who goes into a fight, from what the session holds: the cards, the slaves in their
 * order and the pet. In the campaign each card is set to its full hit points; the other two kinds
 * take the cards as they are made.
 */
#include "game/battle/Party.hpp"

#include "game/App.hpp"
#include "game/player/FormationData.hpp"
#include "game/player/GameData.hpp"
#include "game/player/PetInfo.hpp"
#include "game/player/PlayerInfo.hpp"

// Without a pet the pointer is null, and its mood is not looked at. Whether the pet fights is
// settled here, when the party is made.
static Party with(PlayerPetInfo* pet)
{
    return {
        .cards = {}, .slaves = {}, .pet = pet, .petFights = pet && pet->mood >= Consts::petMinMood};
}

Party Party::ofCampaign()
{
    Party party = with(app.GameSession->getMainPet());
    party.slaves = app.GameSession->getPVEslaves().value_or(std::vector<int>{});
    for (const auto& [type, card] : app.GameSession->getPlayerInfo().makeFightCards())
        party.cards.push_back(card);
    for (FightCard& card : party.cards)
        card.current_hp = static_cast<int>(
            app.GameData->getRoleTotalHp(define::Card::id(card.star, card.card_type), card.level));
    return party;
}

static PlayerPetInfo* petOf(const LineUp& lineUp)
{
    return lineUp.pet_id ? app.GameSession->getPetInfo().getPet(*lineUp.pet_id) : nullptr;
}

Party Party::ofArena()
{
    const LineUp lineUp = app.GameSession->getFormationData().getContestFormation();
    Party party = with(petOf(lineUp));
    party.slaves = lineUp.inOrder();
    party.cards = app.GameSession->getPlayerInfo().makeArenaFightCards().first;
    return party;
}

Party Party::ofHell(const LineUp& lineUp)
{
    Party party = with(petOf(lineUp));
    party.slaves = lineUp.inOrder();
    party.cards = app.GameSession->getPlayerInfo().makeHellFightCards(lineUp).all();
    return party;
}
