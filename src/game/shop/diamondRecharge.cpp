/*
 * Files each pack's id under its level; a repeated level keeps the last id.
 */
#include "game/shop/diamondRecharge.hpp"

#include "InAppPurchase.pb.h"

void diamondRecharge::revieveDiamondGoods(const pb::ProductListResponse& reply)
{
    for (const pb::ProductPB& pack : reply.product_list())
        diamondGoodsList[pack.pack_level()] = pack.id();
}
