#pragma once

#include "game/common/PublicApi.hpp"

namespace pb {
class DrawLotteryResponse;
} // namespace pb

namespace PublicApi {

void Send_Quest_Lottery(Then<bool> then);
// From the pool for coins or the one for tickets. 0 times is the free draw.
void drawLottery(bool forCoins, int times, Then<const pb::DrawLotteryResponse&> then);

} // namespace PublicApi
