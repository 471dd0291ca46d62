/*
 * Compares the player's level with the level that a gate asks for; passes() also sets a notice
 * when it is too low.
 */
#include "game/player/Gates.hpp"

#include "game/App.hpp"
#include "game/overlay/Toasts.hpp"
#include "game/pieces/Looks.hpp"
#include "game/player/PlayerInfo.hpp"

bool Gate::isOpen() const
{
    return app.GameSession->getPlayerInfo().level >= level;
}

bool Gate::passes() const
{
    if (isOpen()) return true;
    PublicApi::setErrorNoticeMessage(PublicApi::levelMessage(level, feature));
    return false;
}
