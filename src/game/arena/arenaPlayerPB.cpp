/*
 * Turns the server's record of a player into one that the game works with, and splits its line-up
 * into main hero and mercenaries by their definitions. Roles and hit points both start from that
 * split, so a card without a definition is missing from both.
 */
#include "game/arena/arenaPlayerPB.hpp"

#include "ArenaRecords.pb.h"
#include "game/App.hpp"
#include "game/player/GameData.hpp"
#include "game/role/Formula.hpp"

arenaPlayerPB::arenaPlayerPB(const pb::ArenaPlayerPB& source)
    : player_id(source.player_id()),
      nickname(source.nickname()),
      vip(source.vip()),
      level(source.level()),
      rank(source.rank()),
      defense_power(source.defense_power()),
      win_times(source.win_times()),
      arena_score(source.arena_score()),
      status(source.status())
{
    for (const pb::FightCardPB& card : source.join_cards()) join_cards.emplace_back().update(card);
    // Protobuf returns a default message for a pet that isn't set, so an id of 0 means that there
    // is none.
    if (source.join_pet().pet_id()) join_pet = source.join_pet();
}

arenaPlayerPB::Cards arenaPlayerPB::getMianCardAndMercenaryCards() const
{
    Cards cards;
    for (const FightCard& card : join_cards) {
        const int id = define::Card::id(card.star, card.card_type);
        const define::Card* const role = app.GameData->cards.find(id);
        if (!role) continue;
        if (role->lead_type == Consts::LeadType::Main) cards.main = card;
        // Mercenaries that share an id share one entry, and the last of them stays.
        if (role->lead_type == Consts::LeadType::Slave) cards.mercenaries[id] = card;
    }
    return cards;
}

static const define::Card& roleOf(const FightCard& card)
{
    // The callers pass cards whose definition the split has already found.
    return app.GameData->cards.get(define::Card::id(card.star, card.card_type));
}

arenaPlayerPB::Roles arenaPlayerPB::getMianRoleAndMercenaryRoles() const
{
    const Cards cards = getMianCardAndMercenaryCards();
    Roles roles;
    if (cards.main) roles.main = &roleOf(*cards.main);
    for (const auto& [id, card] : cards.mercenaries) roles.mercenaries[id] = &roleOf(card);
    return roles;
}

std::pair<double, double> arenaPlayerPB::getArenaPlayerTotalHP()
{
    const auto hp = [](const FightCard& card) {
        return Formula::getRoleBaseHP(roleOf(card), card.level);
    };
    const Cards cards = getMianCardAndMercenaryCards();
    double total = 0;
    mercenarysHP.clear();
    // Mercenaries with 300 and 200 leave both values in mercenarysHP and give a total of 500; the
    // main hero is returned apart.
    for (const auto& [id, card] : cards.mercenaries) total += mercenarysHP[id] = hp(card);
    return {cards.main ? hp(*cards.main) : 0, total};
}
