#pragma once

#include "game/common/PublicApi.hpp"

namespace pb {
class CityListResponse;
class FloorListResponse;
class HeavenEndlessBuyChallengeTimeResponse;
class HeavenEndlessResponse;
class HeavenEndlessRewardResponse;
class SectionSweepResponse;
} // namespace pb

namespace PublicApi {

// --- The campaign. Chapters and cities are asked for through PveManager, which knows most of
// them already.
void sendCityList(int type, int chapter_id, Then<const pb::CityListResponse&> then);
void sendUnlockCity(int city_id, int star_cost, Then<bool> then);
void sendFloorList(int city_id, Then<const pb::FloorListResponse&> then, bool flag_fast_go = false);
// Has the server play a stage. The line-up comes along, as it would into a fight there.
void SendSweepRequest(int section, int num, Then<const pb::SectionSweepResponse&> then);
void sendEnergyLack(); // a stage was too much for the player's energy

// --- The endless challenge
void Send_HeavenEndless(Then<const pb::HeavenEndlessResponse&> then);
void Send_HeavenEndlessBuyTimes(Then<const pb::HeavenEndlessBuyChallengeTimeResponse&> then);
void Send_HeavenEndlessRevive(int count, int cash, Then<bool> then);
void Send_HeavenEndlessReward(Then<const pb::HeavenEndlessRewardResponse&> then);

} // namespace PublicApi
