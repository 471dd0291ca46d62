#pragma once

#include "game/pieces/CellGrid.hpp"
#include "game/scenes/Screen.hpp"

namespace pb {
class HeavenRushTowerGetHonorShopGoodsListResponse;
class HeavenRushTowerRedeemGoodsPB;
} // namespace pb

// What the honour is good for that is won in the tower. Each card tells more on its back.
class HeavenRushTowerHonorShop : public Screen
{
public:
    HeavenRushTowerHonorShop();

    void updateGoodsInfo(const pb::HeavenRushTowerGetHonorShopGoodsListResponse& reply);

private:
    void initGoodsUI(Widget& card, const pb::HeavenRushTowerRedeemGoodsPB& goods);
    void exchange(const pb::HeavenRushTowerRedeemGoodsPB& goods);
    void showHonour();

    CellGrid goods_;
};

void openHonourShop(Screen& opener);
