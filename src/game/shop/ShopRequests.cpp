// What the client asks the server about the shop's goods.

#include "game/shop/ShopRequests.hpp"

#include "game/account/Rewards.hpp"
#include "game/net/Ask.hpp"
#include "game/player/PlayerInfo.hpp"
#include "game/shop/shopMain.hpp"

// A shelf that can't be shown is an empty one.
template <class List>
static void askForShelf(const api::Entry<pb::CommonRequest, List>& entry,
                        const engine::Then<bool>& then)
{
    // The shelf is stored before `then` is told, so whoever waits can read it from getShopMain at
    // once.
    ask(entry, nothing, [then](const List& reply) {
        app.GameSession->getShopMain().recieveRsp(reply);
        tell(then, reply);
    });
}

// The entry settles both the request and the type of the reply, so a new shelf also needs a
// recieveRsp that takes its reply.
void PublicApi::sendShopMain(Then<bool> then)
{
    askForShelf(api::ShopPromotionList, then);
}
void PublicApi::sendShopEquip(Then<bool> then)
{
    askForShelf(api::ShopEquipList, then);
}
void PublicApi::sendShopItem(Then<bool> then)
{
    askForShelf(api::ShopItemList, then);
}
void PublicApi::sendShopSkillBook(Then<bool> then)
{
    askForShelf(api::ShopSkillBookList, then);
}
void PublicApi::sendShopVIPGift(Then<bool> then)
{
    askForShelf(api::ShopVIPGiftList, then);
}

void PublicApi::sendToFastBuy(int type, Then<const pb::QuickPurchaseListResponse&> then)
{
    // A list changes nothing the player owns, hence `nothing` as the change. The offers reach the
    // caller only through `then`.
    const auto fill = [type](pb::QuickPurchaseListRequest& request) { request.set_type(type); };
    ask(api::FastBuy, fill, nothing, then);
}

void PublicApi::sendToBuyGoods(int id, int num, int cash,
                               Then<const pb::StorePurchaseResponse&> then, bool is_fast_buy)
{
    const auto fill = [=](pb::StorePurchaseRequest& request) {
        request.set_id(id);
        request.set_num(num);
        request.set_cash(cash);
        request.set_coin(0);
        request.set_is_fast_buy(is_fast_buy);
    };
    // What the purchase does to the player's records is done here, so callers only redraw and must
    // not take off the diamonds again. The sum comes from the reply, not from the price that was
    // asked.
    const auto change = [](const pb::StorePurchaseResponse& reply) {
        app.GameSession->getPlayerInfo().delPlayerCash(reply.cash());
        takeGoods(reply.items());
    };
    ask(api::ShopPurchase, fill, change, then);
}
