/*
 * Compares the player's level with the one a feature needs; reaching it exactly is enough, and
 * passes() also tells a player below it.
 */
#include "game/common/Gates.hpp"

#include "game/App.hpp"
#include "game/player/PlayerInfo.hpp"

bool Gate::isOpen() const
{
    return app.GameSession->getPlayerInfo().level >= level;
}

bool Gate::passes() const
{
    if (isOpen()) return true;
    app.PublicApi->setErrorNoticeMessage(app.PublicApi->levelMessage(level, feature));
    return false;
}
