#pragma once

#include "game/common/PublicApi.hpp"

#include <string>

namespace pb {
class ActivityInfoResponse;
class RewardLoginResponse;
class RewardResponse;
class cdkeyResponse;
} // namespace pb

namespace PublicApi {

void Send_cdkey(const std::string& code, Then<const pb::cdkeyResponse&> then);
// What a contest has won the player: one of pb::RewardRequest's types.
void getReward(int type, Then<const pb::RewardResponse&> then);

// --- Activities, draws and bulletins
void getActivityInfo(int type, Then<const pb::ActivityInfoResponse&> then);
void sendActivityReward(int type, int value, Then<const pb::RewardLoginResponse&> then);

} // namespace PublicApi
