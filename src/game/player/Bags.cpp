/*
 * Hands lists from the server on to the player's record, apart from the heroes still to be won and
 * the card details, which stay here in maps by card type.
 */
#include "game/player/Bags.hpp"

#include "game/App.hpp"
#include "game/player/PlayerInfo.hpp"

void EquipBag::setList(const google::protobuf::RepeatedPtrField<pb::PlayerEquipPB>& equips)
{
    app.player().setEquipList(equips);
}

void ItemBag::setList(const google::protobuf::RepeatedPtrField<pb::PlayerItemPB>& items)
{
    app.player().setItemList(items);
}

void SkillBag::setList(const google::protobuf::RepeatedPtrField<pb::PlayerSkillbookItemPB>& books)
{
    // Cleared first, so that no book of an earlier list remains.
    app.player().clearSkillBooks();
    app.player().setSkillBookList(books);
}

int SkillBag::getNum()
{
    return itemNum = static_cast<int>(app.player().getSkillBookList().size());
}

void cardBag::setListOwn(const google::protobuf::RepeatedPtrField<pb::NpcCardPB>& cards)
{
    app.player().updateSlaveList(cards);
}

void cardBag::setListNul(const google::protobuf::RepeatedPtrField<pb::NpcCardPB>& cards)
{
    // Adds or replaces by type; heroes missing from the list stay until removeNullCard().
    for (const pb::NpcCardPB& card : cards)
        cardNulList[card.cardinfo().card_type()] = card.cardinfo();
}

void cardBag::setCardInfo(const google::protobuf::RepeatedPtrField<pb::CardPB>& cards)
{
    for (const pb::CardPB& card : cards) {
        cardInfo[card.card_type()] = card;
        // If several cards qualify, the last one stays; if none does, mainCard is left alone.
        if (card.card_type() < 9) mainCard = card;
    }
}
