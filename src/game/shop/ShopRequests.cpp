// What the client asks the server about the shop's goods.

#include "game/net/Ask.hpp"
#include "game/player/PlayerInfo.hpp"
#include "game/shop/shopMain.hpp"

// A shelf that can't be shown is an empty one.
template <class List>
static void askForShelf(const api::Entry<pb::CommonRequest, List>& entry, engine::Then<> then)
{
    ask(entry, [then = std::move(then)](const List& reply) {
        app.GameSession->getShopMain().recieveRsp(reply);
        then();
    });
}

void PublicApi::sendShopMain(Then<> then)
{
    askForShelf(api::ShopPromotionList, std::move(then));
}
void PublicApi::sendShopEquip(Then<> then)
{
    askForShelf(api::ShopEquipList, std::move(then));
}
void PublicApi::sendShopItem(Then<> then)
{
    askForShelf(api::ShopItemList, std::move(then));
}
void PublicApi::sendShopSkillBook(Then<> then)
{
    askForShelf(api::ShopSkillBookList, std::move(then));
}
void PublicApi::sendShopVIPGift(Then<> then)
{
    askForShelf(api::ShopVIPGiftList, std::move(then));
}

void PublicApi::sendToFastBuy(int type, Then<const pb::QuickPurchaseListResponse&> then)
{
    ask(
        api::FastBuy, [type](pb::QuickPurchaseListRequest& request) { request.set_type(type); },
        then);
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
    ask(api::ShopPurchase, fill, [then](const pb::StorePurchaseResponse& reply) {
        if (!agreed(reply)) return;
        app.GameSession->getPlayerInfo().delPlayerCash(reply.cash());
        for (const pb::DeltaItemPB& bought : reply.items()) {
            const bool isEquip = bought.type() == pb::DefineItemPB::TYPE_EQUIP;
            app.PublicApi->addRewardData(isEquip ? Consts::RewardType::EQPT
                                                 : Consts::RewardType::PROP,
                                         bought.item_id(), bought.num(), bought.sid());
        }
        then(reply);
    });
}
