/*
 * Reads the player's own rank and the opponent's name out of the server's reply, and shows the
 * panel for a win or a defeat.
 */
#include "game/hud/pvpBattleresult.hpp"

#include "Arena.pb.h"
#include "engine/Button.hpp"
#include "engine/Label.hpp"
#include "game/App.hpp"
#include "game/battle/BattleScene.hpp"
#include "game/common/Sounds.hpp"
#include "rules/Arena.hpp"

pvpBattleresult::pvpBattleresult(BattleScene& fight, bool win,
                                 const pb::ArenaEndFightResponse& reply)
    : Screen("Arena_EndFightUI.ExportJson")
{
    // Only entry 0 is compared with the session's player ID. If it isn't the player's, entry 1 is
    // taken as his own and entry 0 as the opponent's.
    const bool first = reply.player(0).player_id() == app.GameSession->getPlayerID();
    const pb::ArenaPlayerPB& own = reply.player(first ? 0 : 1);
    const pb::ArenaPlayerPB& opponent = reply.player(first ? 1 : 0);

    auto& panel = get(win ? "win" : "fail");
    panel.setVisible(true);
    panel.get<Label>("resultText")
        .setText((win ? "恭喜您，您把" : "很遗憾，您被") + opponent.nickname() + "击败了");
    get<Label>("rank").setText(std::to_string(own.rank()));
    get("starLayer").setVisible(win);
    if (win) playMusic("audio/battle_pve_shengli.mp3", false);
    get<Button>("confirmBtn").onTap([&fight] { fight.leave(); });
    // The wait starts over whatever the outcome was.
    app.GameSession->setPvpResetTime(arena::secondsBetweenFights);
}
