#pragma once

#include "BagRecords.pb.h"
#include "CardRecords.pb.h"

#include <map>
#include <vector>

// What the bag's screens need beside the player's records: how many cells are in use, as the server
// said last, and where the screens were left.

struct EquipBag
{
    int equipNum = 0;
    int status = 0; // the result of the last reply with equipment

    void setList(const google::protobuf::RepeatedPtrField<pb::PlayerEquipPB>& equips);
};

class ItemBag
{
public:
    int itemNum = 0;

    void setList(const google::protobuf::RepeatedPtrField<pb::PlayerItemPB>& items);
};

struct SkillBag
{
    int itemNum = 0;

    void setList(const google::protobuf::RepeatedPtrField<pb::PlayerSkillbookItemPB>& books);
    int getNum();
};

class cardBag
{
public:
    int cardNum = 0;
    pb::CardPB mainCard;
    std::map<int, pb::CardPB> cardNulList; // heroes that can still be won
    std::map<int, pb::CardPB> cardInfo;    // of the equipment screens
    // Where the equipment screens were left.
    int lastcardType = 0;
    int lastequpIndex = 1;

    void setListOwn(const google::protobuf::RepeatedPtrField<pb::NpcCardPB>& cards);
    void setListNul(const google::protobuf::RepeatedPtrField<pb::NpcCardPB>& cards);
    void setCardInfo(const google::protobuf::RepeatedPtrField<pb::CardPB>& cards);
    void removeNullCard(int card_type) { cardNulList.erase(card_type); }
};
