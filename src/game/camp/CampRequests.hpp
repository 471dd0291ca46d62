#pragma once

#include "game/common/PublicApi.hpp"

namespace pb {
class HeavenGateFightPrepareResponse;
class HeavenGateIsHaveCampResponse;
class HeavenGatePersonalRankingListResponse;
} // namespace pb

namespace PublicApi {

void askForCamp(Then<const pb::HeavenGateIsHaveCampResponse&> then);
void signUpForCamp(int camp_type, Then<bool> then);
void prepareCampFight(Then<const pb::HeavenGateFightPrepareResponse&> then);
void getCampRanking(Then<const pb::HeavenGatePersonalRankingListResponse&> then);
// For what the screen says that it costs.
void buyCampAuto(int cash, Then<bool> then);
void speedUpCamp(int cash, Then<bool> then);

} // namespace PublicApi
