#pragma once

#include <string>
#include <vector>

namespace google::protobuf {
template <typename Element>
class RepeatedPtrField;
}
namespace pb {
class DefineRewardItem;
class DeltaItemPB;
} // namespace pb

// One line of what the player has got.
struct RewardLine
{
    std::string name;
    int count = 0;
};

// What a reply lists, as the player reads it.
using RewardList = google::protobuf::RepeatedPtrField<pb::DefineRewardItem>;
std::vector<RewardLine> rewardLines(const RewardList& rewards);

// --- For requests: screens change no records.

// Gives the player all of it.
void takeRewards(const RewardList& rewards);
// The same for what was bought or drawn.
using ItemList = google::protobuf::RepeatedPtrField<pb::DeltaItemPB>;
void takeGoods(const ItemList& goods);
// What was used up is gone, whichever list it lay in.
void spendItem(int id, int num);
void spendItems(const ItemList& items);

// An icon for something in the bag. Souls of heroes show the hero, with a mark over it.
struct GoodsIcon
{
    std::string picture;
    bool soul = false;
};
