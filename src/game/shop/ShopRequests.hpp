#pragma once

#include "game/common/PublicApi.hpp"

namespace pb {
class QuickPurchaseListResponse;
class StorePurchaseResponse;
} // namespace pb

namespace PublicApi {

// --- The shop. Each of its shelves takes the place of the one before, see shopMain.
void sendShopMain(Then<bool> then); // what is on offer
void sendShopEquip(Then<bool> then);
void sendShopItem(Then<bool> then);
void sendShopSkillBook(Then<bool> then);
void sendShopVIPGift(Then<bool> then);
// All goods of one of Consts::FastGoodsTypeDefine, for who lacks them right now.
void sendToFastBuy(int type, Then<const pb::QuickPurchaseListResponse&> then);
// The price is for all of them together.
void sendToBuyGoods(int id, int num, int cash, Then<const pb::StorePurchaseResponse&> then,
                    bool is_fast_buy = false);

} // namespace PublicApi
