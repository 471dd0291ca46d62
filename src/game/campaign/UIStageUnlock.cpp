/*
 * Shows the price in stars of one hell city and, on a yes, sends the unlock request to PveManager.
 * The answer closes the box, and the caller's callback runs only if it was granted.
 */
#include "game/campaign/UIStageUnlock.hpp"

#include "engine/Button.hpp"
#include "engine/Label.hpp"
#include "game/App.hpp"
#include "game/campaign/PveManager.hpp"

#include <fmt/format.h>

UIStageUnlock::UIStageUnlock(const PlayerCityInfo& city, std::function<void()> unlocked)
    : Screen("StageEnergyUI.ExportJson")
{
    get<Label>("notice").setText(fmt::format("消耗{}颗星星以解锁此关", city.unlockStar));
    get<Button>("btnNoEnergyExit").setTitle("取消");
    get<Button>("btnNoEnergyExit").onTap([this] { exit(); });
    get<Button>("btnAddEnergy").setTitle("解锁");
    get<Button>("btnAddEnergy")
        .onTap([this, id = city.city_id, stars = city.unlockStar, unlocked = std::move(unlocked)] {
            const auto answered = [this, unlocked](bool yes) {
                // Copied to a local first, so that the call after exit() doesn't depend on this
                // box.
                const auto then = unlocked;
                exit();
                if (yes) then();
            };
            app.PveManager->unlockHellCity(id, stars, {this, answered});
        });
}
