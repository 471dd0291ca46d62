// What the client asks the server about diamonds for money.

#include "game/shop/RechargeRequests.hpp"

#include "engine/Loop.hpp"
#include "game/account/LocalConfig.hpp"
#include "game/account/PlayerRequests.hpp"
#include "game/common/PublicApi.hpp"
#include "game/common/Purchase.hpp"
#include "game/net/Ask.hpp"
#include "game/overlay/Toasts.hpp"
#include "game/pieces/Goods.hpp"
#include "game/player/GameData.hpp"
#include "game/player/PlayerInfo.hpp"
#include "game/shop/PackOffer.hpp"
#include "game/shop/diamondRecharge.hpp"
#include "mox/Mox.hpp"
#include "rules/Activities.hpp"
#include "rules/Errors.hpp"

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
    ask(api::PurchaseDiamond, fill, nothing, then);
}

// What was in a pack, for the player to read. It comes with the records.
static std::vector<RewardLine> contentsOf(const define::Iap& pack)
{
    if (pack.pack_level == PackOffer::smallPack) {
        std::vector<RewardLine> lines;
        for (const define::ActivityReward& one :
             app.GameData->getDLRewardDefine(activity::rechargePack).at(1)->reward_list)
            lines.push_back({PublicApi::getRewardName(one.type, one.id), one.amount()});
        return lines;
    }
    const RewardLine diamonds{"钻石", PackOffer(pack).amount};
    if (pack.pack_level == PackOffer::monthCard) return {{pack.name, 1}, diamonds};
    return {diamonds};
}

// The first that this device hears of a payment that went well.
static void tellOfPayment(const Purchase& order)
{
    const define::Iap* const pack = app.GameData->iaps.find(order.id);
    if (!pack) return;
    const PackOffer offer(*pack);
    engine::mox().RData->setPayment({order.sid, "apple", "CNY", std::to_string(offer.price),
                                     std::to_string(offer.amount), pack->name,
                                     std::to_string(app.GameSession->getPlayerInfo().level), "0"});
    PublicApi::setRewardMessage(contentsOf(*pack));
}

// Asks for records until they come, after ever longer pauses. A scene that goes takes this with it:
// the next one begins with all records anyway.
static void fetch(void (*records)(engine::Then<bool>), const engine::Then<bool>& then,
                  double pause = 1)
{
    records({engine::forever, [=](bool fetched) {
                 if (fetched) return then(true);
                 engine::loop().scenes.current()->after(pause,
                                                        [=] { fetch(records, then, 2 * pause); });
             }});
}

void PublicApi::sendToPurchaseValidate(const Purchase& order, const std::string& receipt,
                                       Then<bool> then)
{
    const nlohmann::json entry = {
        {"proto_id", LocalConfig::diamondReceipt},
        {"parameter", {{"sid", order.sid}, {"receipt", receipt}, {"id", order.id}}},
        {"player_id", order.player},
        {"create_time", order.created ? nlohmann::json(order.created) : nlohmann::json()},
        {"record_time", engine::loop().clock().seconds()}};
    app.LocalConfig->insert_ReSendProto(entry);
    const PlayerInfo& player = app.GameSession->getPlayerInfo();
    if (order.player != player.player_id || (order.created && order.created != player.create_time))
        return then(false);
    const auto fill = [&](pb::ValidatePurchaseRequest& request) {
        request.set_sid(std::atoi(order.sid.c_str()));
        request.set_receipt(receipt);
    };
    ask(api::PurchaseValidate, fill, [then, entry, order](const pb::CommonResponse& reply) {
        // It is paid for. Only these two answers settle that, whatever else may go wrong. Who comes
        // to the city meanwhile has sent it twice, and hears of it once.
        const bool settled = agreed(reply) || reply.response().error() == error::invalidReceipt;
        const bool waited = settled && app.LocalConfig->remove_ReSendProto(entry);
        if (!agreed(reply) || !waited) return then(false);
        tellOfPayment(order);
        // A pack may hold more than diamonds.
        fetch(Send_Player_Info_Bag, {});
        fetch(Send_Player_Info_Player, then);
    });
}
