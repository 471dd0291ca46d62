// What the client asks the server about diamonds for money.

#include "game/shop/RechargeRequests.hpp"

#include "engine/Loop.hpp"
#include "game/account/PlayerRequests.hpp"
#include "game/common/LocalConfig.hpp"
#include "game/common/PublicApi.hpp"
#include "game/net/Ask.hpp"
#include "game/shop/diamondRecharge.hpp"

static constexpr int invalidReceipt = 5024;

void PublicApi::sendToRechargeDiamond(Then<bool> then)
{
    ask(api::RechargeDiamond, nothing, [then](const pb::ProductListResponse& reply) {
        app.GameSession->getDiamondGoodsGoodsInfo().revieveDiamondGoods(reply);
        tell(then, reply);
    });
}

void PublicApi::sendToPurchaseDiamond(int id, int rmb_num,
                                      Then<const pb::ProductPurchaseResponse&> then)
{
    const auto fill = [=](pb::ProductPurchaseRequest& request) {
        request.set_id(id);
        request.set_rmb_num(rmb_num);
    };
    const auto change = [id](const pb::ProductPurchaseResponse& reply) {
        app.IAP_Racharge = Purchase{std::to_string(reply.sid()), std::to_string(id),
                                    app.GameSession->getPlayerID()};
    };
    ask(api::PurchaseDiamond, fill, change, then);
}

void PublicApi::sendToPurchaseValidate(const Purchase& order, const std::string& receipt,
                                       Then<bool> then)
{
    const nlohmann::json entry = {
        {"proto_id", LocalConfig::diamondReceipt},
        {"parameter", {{"sid", order.sid}, {"receipt", receipt}, {"id", order.id}}},
        {"player_id", order.player},
        {"record_time", engine::loop().clock().seconds()}};
    app.LocalConfig->insert_ReSendProto(entry);
    if (order.player != app.GameSession->getPlayerID()) return then(false);
    const auto fill = [&](pb::ValidatePurchaseRequest& request) {
        request.set_sid(std::atoi(order.sid.c_str()));
        request.set_receipt(receipt);
    };
    ask(api::PurchaseValidate, fill, [then, entry](const pb::CommonResponse& reply) {
        // It is paid for. Only these two answers settle that, whatever else may go wrong.
        if (agreed(reply) || reply.response().error() == invalidReceipt)
            app.LocalConfig->remove_ReSendProto(entry);
        if (!agreed(reply)) return then(false);
        // A pack may hold more than diamonds.
        PublicApi::Send_Player_Info_Bag();
        PublicApi::Send_Player_Info_Player({engine::forever, [then](bool) { then(true); }});
    });
}
