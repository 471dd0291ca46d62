/*
 * Joins the fight's times, the player's ids, the session's ticket and the caller's extra text in a
 * fixed order and hashes them with SHA-1.
 */
#include "game/battle/Report.hpp"

#include "game/player/PlayerInfo.hpp"
#include "mox/SHA1.hpp"

std::string signatureOf(int started, int ended, int played, const std::string& more)
{
    const PlayerInfo& player = app.GameSession->getPlayerInfo01();
    return engine::SHA1::encode(fmt::format("{}&{}&{}&{}&{}&{}&{}", started, ended, played,
                                            player.player_id, player.user_id,
                                            app.GameSession->getTicket(), more));
}
