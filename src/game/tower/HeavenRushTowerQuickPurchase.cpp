/*
 * Offers further challenges for diamonds and closes itself once the player has any. Besides the
 * close button, two ways lead out: a purchase the server agrees to, and a repeated look at the
 * shared tower records.
 */
#include "game/tower/HeavenRushTowerQuickPurchase.hpp"

#include "engine/Button.hpp"
#include "engine/Label.hpp"
#include "game/overlay/Toasts.hpp"
#include "game/tower/HeavenRushTower.hpp"
#include "game/tower/TowerRequests.hpp"
#include "rules/Tower.hpp"

#include <fmt/format.h>

HeavenRushTowerQuickPurchase::HeavenRushTowerQuickPurchase()
    : Screen("HeavenRushTowerQuickPurchase.ExportJson")
{
    get<Label>("Label_x").setText(fmt::format("x{}", tower::challenges));
    get<Label>("Label_price").setText(std::to_string(tower::challengesCash));
    get<Button>("Button_close").onTap([this] { exit(); });
    get<Button>("Button_buy").onTap([this] { buy(); });
    // This watches the count in the records and not the clock, so it closes only after something
    // has written a new count there.
    every(1, [this] { // midnight brings new ones
        if (towerRecords().player_info.data().remain_challenge_times() > 0) exit();
    });
}

void HeavenRushTowerQuickPurchase::buy()
{
    // A refused purchase leaves the screen open for another try.
    PublicApi::buyTowerChallenges({this, [this](bool agreed) {
                                       if (!agreed) return;
                                       PublicApi::setErrorNoticeMessage("购买成功", "#GREEN");
                                       exit();
                                   }});
}
