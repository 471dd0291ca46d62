#pragma once

#include "game/overlay/Toasts.hpp"

#include <optional>
#include <string>
#include <vector>

namespace google::protobuf {
template <typename Element>
class RepeatedPtrField;
}
namespace pb {
class BagItemUseResponse;
class DefineRewardItem;
class DeltaItemPB;
class RewardResponse;
} // namespace pb

// What a reply lists, as the player reads it.
using RewardList = google::protobuf::RepeatedPtrField<pb::DefineRewardItem>;
std::vector<RewardLine> rewardLines(const RewardList& rewards);

// --- For requests: screens change no records.

// Gives the player all of it.
void takeRewards(const RewardList& rewards);
// The same for what was bought or drawn.
using ItemList = google::protobuf::RepeatedPtrField<pb::DeltaItemPB>;
void takeGoods(const ItemList& goods);
// What was used up is gone.
void spendItems(const ItemList& items);

namespace PublicApi {

// Kinds are Consts::RewardType's. Equipment comes with the id of the very piece.
void addRewardData(int kind, int id, int count, const std::string& sid = {});
void setRewardMessageById(int kind, int id, int count);
// Uses items and gives what is in them. The scene is one of Consts::BagItemScene's.
void fastUse(int item, int num, std::optional<int> scene, Then<const pb::BagItemUseResponse&> then,
             bool showReward = true);
// What a contest has won the player: one of pb::RewardRequest's types.
void getReward(int type, Then<const pb::RewardResponse&> then);

} // namespace PublicApi
