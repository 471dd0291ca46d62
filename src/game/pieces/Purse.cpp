#include "game/pieces/Purse.hpp"

#include "game/App.hpp"
#include "game/overlay/Toasts.hpp"
#include "game/player/PlayerInfo.hpp"
#include "game/scenes/Opening.hpp"
#include "game/scenes/networkconnections.hpp"

bool affords(Price price, const std::string& missing)
{
    const PlayerInfo& player = app.GameSession->getPlayerInfo();
    const auto owned = price.money == Price::Money::coins ? player.coin : player.cash;
    if (owned >= price.amount) return true;
    PublicApi::setErrorNoticeMessage(missing);
    return false;
}

void askToPay(Screen& opener, int amount, const std::string& question, const std::string& missing,
              std::function<void()> pay)
{
    const auto agreed = [=, pay = std::move(pay)] {
        if (affords(diamonds(amount), missing)) pay();
    };
    openOver(opener, networkconnections::cost(agreed, question, amount), {.hidesOpener = false});
}
