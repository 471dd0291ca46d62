// What the client asks the server about diamonds for money.

#include "engine/Loop.hpp"
#include "game/boot/LocalConfig.hpp"
#include "game/net/Ask.hpp"
#include "game/shop/diamondRecharge.hpp"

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
        app.IAP_Racharge = App::Purchase{std::to_string(reply.sid()), std::to_string(id)};
    };
    ask(api::PurchaseDiamond, fill, change, then);
}

void PublicApi::sendToPurchaseValidate(const std::string& sid, const std::string& id,
                                       const std::string& receipt, Then<bool> then)
{
    const nlohmann::json entry = {{"proto_id", LocalConfig::diamondReceipt},
                                  {"parameter", {{"sid", sid}, {"receipt", receipt}, {"id", id}}},
                                  {"player_id", app.GameSession->getPlayerID()},
                                  {"record_time", engine::loop().clock().seconds()}};
    app.LocalConfig->insert_ReSendProto(entry);
    const auto fill = [&](pb::ValidatePurchaseRequest& request) {
        request.set_sid(std::atoi(sid.c_str()));
        request.set_receipt(receipt);
    };
    ask(api::PurchaseValidate, fill, [then, entry](const pb::CommonResponse& reply) {
        // An answer that is neither a yes nor a no comes from somebody else on the way.
        if (agreed(reply) || reply.response().error() != 0)
            app.LocalConfig->remove_ReSendProto(entry);
        if (!agreed(reply)) return then(false);
        // A pack may hold more than diamonds.
        app.PublicApi->Send_Player_Info_Bag();
        app.PublicApi->Send_Player_Info_Player({engine::forever, [then](bool) { then(true); }});
    });
}
