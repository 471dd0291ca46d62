/*
 * Takes a pack of diamonds from its window through order and payment to the credited receipt.
 * clickToRecharge finds or makes the window and hangs the ordering step on it. Once the server
 * agrees to the order, pay hands it to a distribution channel or to the store. With a channel the
 * client's part ends in a notice; with the store the receipt goes on to sendToPurchaseValidate,
 * and a credited one closes the window.
 */
#include "game/shop/Purchasing.hpp"

#include "InAppPurchase.pb.h"
#include "engine/Loop.hpp"
#include "game/App.hpp"
#include "game/account/LocalConfig.hpp"
#include "game/common/AccountUserDefaults.hpp"
#include "game/common/Purchase.hpp"
#include "game/overlay/Toasts.hpp"
#include "game/player/PlayerInfo.hpp"
#include "game/scenes/GameScene.hpp"
#include "game/scenes/networkconnections.hpp"
#include "game/shop/PackOffer.hpp"
#include "game/shop/RechargeRequests.hpp"
#include "mox/Mox.hpp"
#include "mox/RechargeDiamondLayer.hpp"
#include "rules/definitions/Iap.hpp"

using namespace engine;

static constexpr int windowOrder = 10;

// Distribution channels have payment services of their own, and each wants to know other things.
// They report the payment to the game server, which sends the diamonds by mail.
static bool payThroughChannel(const Purchase& order, int price, const std::string& name)
{
    const PlayerInfo& player = app.GameSession->getPlayerInfo();
    const std::string server = std::to_string(app.GameSession->getServerID().value_or(0));
    const std::string role = std::to_string(player.player_id);
    const std::string yuan = std::to_string(price);
    // True means that a channel has taken the order, and the store must then be left alone or the
    // pack would be paid for twice.
    switch (app.PlatformType) {
    case Consts::PlatformType::Kesh:
        mox().RData->rechargeKesh({AccountUserDefaults::username(), server, yuan, player.nickname,
                                   role, order.id, order.sid, role, ""});
        return true;
    case Consts::PlatformType::Tumo:
        mox().RData->rechargeTumo({order.sid, yuan, order.id, name, "1", server, role,
                                   player.nickname, std::to_string(player.level), "", ""});
        return true;
    case Consts::PlatformType::Rilv:
        mox().RData->rechargeRilv({order.id, name, "1", std::to_string(price * 100), // in fen
                                   order.sid + "&" + role});
        return true;
    default: return false;
    }
}

static void pay(RechargeDiamondLayer& window, const Purchase& order, int price,
                const std::string& name)
{
    if (payThroughChannel(order, price, name)) {
        window.setVisible(false);
        loop().scenes.current()->add(
            networkconnections::tips("友情提示",
                                     "充值成功后，相应钻石会发放到您的邮箱，请注意及时查收！"),
            GameScene::boxOrder);
        return;
    }
    // This comes before the payment because sendToPurchaseValidate keeps the receipt on the device
    // until it is settled. Without room a paid receipt could not be kept.
    if (!app.LocalConfig->makeRoom())
        return PublicApi::setErrorNoticeMessage("磁盘满了，收据没有地方存，先不能充值");
    const Then<> close{&window, [&window] {
                           // By now the player may be looking at another pack.
                           if (window.asksStore()) window.setVisible(false);
                       }};
    // The receipt is followed up with `forever`, not bound to the window, since it has to be
    // settled whatever becomes of the window. Only closing is bound to it.
    window.IOS_ToBuy([order, close](const std::string& receipt) {
        PublicApi::sendToPurchaseValidate(order, receipt, {forever, [close](bool credited) {
                                                               if (credited) close();
                                                           }});
    });
}

static RechargeDiamondLayer& windowOn(Widget& place)
{
    // A window that an earlier call put here is used again, so repeated taps don't pile up windows
    // on the same place.
    for (const auto& child : place.children())
        if (auto* const window = dynamic_cast<RechargeDiamondLayer*>(child.get())) return *window;
    return place.add(make<RechargeDiamondLayer>(), windowOrder);
}

void clickToRecharge(Widget& place, const define::Iap& pack)
{
    if (!app.canRecharge) return PublicApi::setErrorNoticeMessage("尚未开启充值", "#WHEAT");
    RechargeDiamondLayer& window = windowOn(place);
    // The step is set anew at each opening and takes id, price and name from the window when it
    // asks, not from the pack given here.
    window.requestToPurchase = [&window](const std::string& id, int price,
                                         const std::string& name) {
        const auto open = [&window, id, price, name](const pb::ProductPurchaseResponse& reply) {
            if (!agreed(reply)) return;
            const PlayerInfo& player = app.GameSession->getPlayerInfo();
            // The player is noted together with the order. sendToPurchaseValidate compares both id
            // and create_time with whoever plays when the receipt arrives.
            const Purchase order{std::to_string(reply.sid()), id, player.player_id,
                                 player.create_time};
            pay(window, order, price, name);
        };
        // The id went into the window as text through refreshUI and is turned back here; text that
        // is no number would throw.
        PublicApi::sendToPurchaseDiamond(std::stoi(id), price, {&window, open});
    };
    const PackOffer offer(pack);
    window.refreshUI(std::to_string(pack.id), pack.pack_level, offer.price, offer.amount,
                     pack.name);
    window.setVisible(true);
}
