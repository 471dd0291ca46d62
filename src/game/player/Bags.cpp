#include "game/player/Bags.hpp"

#include "game/App.hpp"
#include "game/player/PlayerInfo.hpp"

static PlayerInfo& player()
{
    return app.GameSession->getPlayerInfo();
}

void EquipBag::setList(const google::protobuf::RepeatedPtrField<pb::PlayerEquipPB>& equips)
{
    player().setEquipList(equips);
}

void ItemBag::setList(const google::protobuf::RepeatedPtrField<pb::PlayerItemPB>& items)
{
    player().setItemList(items);
}

void SkillBag::setList(const google::protobuf::RepeatedPtrField<pb::PlayerSkillbookItemPB>& books)
{
    player().clearSkillBooks();
    player().setSkillBookList(books);
}

int SkillBag::getNum()
{
    return itemNum = static_cast<int>(player().getSkillBookList().size());
}

void cardBag::setListOwn(const google::protobuf::RepeatedPtrField<pb::NpcCardPB>& cards)
{
    player().updateSlaveList(cards);
}

void cardBag::setListNul(const google::protobuf::RepeatedPtrField<pb::NpcCardPB>& cards)
{
    for (const pb::NpcCardPB& card : cards)
        cardNulList[card.cardinfo().card_type()] = card.cardinfo();
}

void cardBag::setCardInfo(const google::protobuf::RepeatedPtrField<pb::CardPB>& cards)
{
    for (const pb::CardPB& card : cards) {
        cardInfo[card.card_type()] = card;
        if (card.card_type() < 9) mainCard = card;
    }
}
