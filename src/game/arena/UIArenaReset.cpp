/*
 * Ends the challenge cooldown for diamonds: it shows the cost, checks that the player can pay,
 * asks the server, and closes once that agrees. The countdown is held by reference, so its owner
 * must outlive this screen.
 */
#include "game/arena/UIArenaReset.hpp"

#include "engine/Button.hpp"
#include "engine/Label.hpp"
#include "game/App.hpp"
#include "game/arena/ArenaRequests.hpp"
#include "game/arena/arenaPlayer.hpp"
#include "game/pieces/Countdown.hpp"
#include "game/pieces/Purse.hpp"

UIArenaReset::UIArenaReset(Countdown& wait) : Screen("Arena_ResetUI.ExportJson"), wait_(wait)
{
    get<Label>("label_cash")
        .setText("x" + std::to_string(app.GameSession->getArenaPlayers().resetCash));
    get<Button>("button_close").onTap([this] { exit(); });
    get<Button>("button_reset").onTap([this] { reset(); });
}

void UIArenaReset::reset()
{
    if (wait_.left() <= 0) return exit(); // it is over by itself
    if (!affords(diamonds(app.GameSession->getArenaPlayers().resetCash), "钻石不足")) return;
    PublicApi::resetArenaTime({this, [this](bool agreed) {
                                   if (!agreed) return;
                                   // Written straight into the opener's countdown, so that its
                                   // wait ends without the arena's data being asked for again.
                                   wait_.start(0);
                                   exit();
                               }});
}
