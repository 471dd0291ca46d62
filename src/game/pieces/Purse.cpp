/*
 * Compares a price with the player's coins, or with cash for a price in diamonds; it deducts
 * nothing and raises the notice only on a shortfall.
 */
#include "game/pieces/Purse.hpp"

#include "game/App.hpp"
#include "game/common/PublicApi.hpp"
#include "game/overlay/Toasts.hpp"
#include "game/player/PlayerInfo.hpp"

bool affords(Price price, const std::string& missing)
{
    const PlayerInfo& player = app.GameSession->getPlayerInfo();
    const auto owned = price.money == Price::Money::coins ? player.coin : player.cash;
    if (owned >= price.amount) return true;
    PublicApi::setErrorNoticeMessage(missing);
    return false;
}
