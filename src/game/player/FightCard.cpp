/*
 * Carries a hero's fight state from its protobuf message and back, and gathers the hell party into
 * one list.
 */
#include "game/player/FightCard.hpp"

#include "FightRecords.pb.h"

void FightCard::update(const pb::FightCardPB& source)
{
    card_type = source.card_type();
    star = source.star();
    level = source.level();
    exp = source.exp();
    id = source.id();
    current_hp = source.current_hp();
    total_hp = source.total_hp();
    is_dead = source.is_dead();
}

// Writes the same eight fields that update reads; a new one belongs in both.
void FightCard::copyTo(pb::FightCardPB& card) const
{
    card.set_card_type(card_type);
    card.set_star(star);
    card.set_level(level);
    card.set_exp(exp);
    card.set_id(id);
    card.set_current_hp(current_hp);
    card.set_total_hp(total_hp);
    card.set_is_dead(is_dead);
}

std::vector<FightCard> HellCards::all() const
{
    std::vector<FightCard> cards = slaveCards;
    // The main card is last, even when it is the only one.
    cards.push_back(mainCard);
    return cards;
}
