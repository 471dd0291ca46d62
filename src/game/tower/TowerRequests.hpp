#pragma once

#include "game/common/PublicApi.hpp"

namespace pb {
class HeavenRushTowerEndFightRequest;
class HeavenRushTowerEndFightResponse;
class HeavenRushTowerGetHonorShopGoodsListResponse;
class HeavenRushTowerGetOpponentListResponse;
class HeavenRushTowerRankListResponse;
class HeavenRushTowerRedeemGoodsPB;
} // namespace pb

namespace PublicApi {

// --- The tower's ladder
void getTowerRankList(Then<const pb::HeavenRushTowerRankListResponse&> then);
void getTowerHistory(Then<const pb::HeavenRushTowerGetOpponentListResponse&> then);
// Opponents to choose from: the free ones, or new ones for diamonds.
void matchTower(int cash, Then<bool> then);
void sendTowerEndFight(const pb::HeavenRushTowerEndFightRequest& report,
                       Then<const pb::HeavenRushTowerEndFightResponse&> then);
// The day's challenges once more.
void buyTowerChallenges(Then<bool> then);

// --- Its honour shop
void getHonourGoods(Then<const pb::HeavenRushTowerGetHonorShopGoodsListResponse&> then);
void exchangeHonour(const pb::HeavenRushTowerRedeemGoodsPB& goods, Then<bool> then);

} // namespace PublicApi
