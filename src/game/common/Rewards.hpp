#pragma once

#include <string>
#include <vector>

namespace google::protobuf {
template <typename Element>
class RepeatedPtrField;
}
namespace pb {
class DefineRewardItem;
}

// One line of what the player has got.
struct RewardLine
{
    std::string name;
    int count = 0;
};

// Gives the player everything that a reply lists, and says what it was.
std::vector<RewardLine>
takeRewards(const google::protobuf::RepeatedPtrField<pb::DefineRewardItem>& rewards);

// An icon for something in the bag. Souls of heroes show the hero, with a mark over it.
struct GoodsIcon
{
    std::string picture;
    bool soul = false;
};
