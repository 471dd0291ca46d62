/*
 * Passes items and equipment from a list of rewards to PublicApi::addRewardData(), turning their
 * textual ids into numbers, and skips other types.
 */
#include "game/player/Loot.hpp"

#include "QuestRecords.pb.h"
#include "game/App.hpp"
#include "game/account/Rewards.hpp"

#include <cstdlib>

void takeLoot(const RewardList& loot)
{
    for (const pb::DefineRewardItem& one : loot)
        if (one.type() == Consts::RewardType::PROP || one.type() == Consts::RewardType::EQPT)
            PublicApi::addRewardData(one.type(), std::atoi(one.id().c_str()), one.num(), one.sid());
}
