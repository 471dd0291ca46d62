/*
 * Sets the session's play mode to PVP, then has startBattle build an ArenaStage that holds its own
 * copies of both players.
 */
#include "game/arena/PvpManager.hpp"

#include "game/App.hpp"
#include "game/arena/ArenaStage.hpp"
#include "game/battle/StartBattle.hpp"

void PvpManager::startFight(const arenaPlayerPB& opponent, const arenaPlayerPB& player,
                            engine::Then<bool> then)
{
    app.GameSession->setStagePlayMode(Consts::StagePlayStyle::PVP);
    startBattle([&] { return std::make_unique<ArenaStage>(opponent, player); }, std::move(then));
}
