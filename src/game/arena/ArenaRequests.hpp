#pragma once

#include "game/common/PublicApi.hpp"

namespace pb {
class ArenaEndFightRequest;
class ArenaEndFightResponse;
class ArenaPlayerPB;
class ArenaStartFightResponse;
class ScoreRedeemResponse;
} // namespace pb
class arenaPlayerPB;
struct ScoreGoods;

namespace PublicApi {

// --- The arena
void sendPlayersInfo(Then<bool> then);
void sendRanklistPlayersInfo(Then<bool> then);
void sendArenaBattleStart(const arenaPlayerPB& opponent, const arenaPlayerPB& player,
                          Then<const pb::ArenaStartFightResponse&> then);
void setArenaBattleReqPlayer(pb::ArenaPlayerPB& entry, const arenaPlayerPB& player);
// Fights between players that begin elsewhere are made known here as well.
void receiveArenaBattleInfo(const pb::ArenaStartFightResponse& fight);
void sendArenaEndFight(const pb::ArenaEndFightRequest& request, bool isWin,
                       Then<const pb::ArenaEndFightResponse&> then);
// Ends the wait for the next challenge, for as many diamonds as the arena has said.
void resetArenaTime(Then<bool> then);
void senderTOGetScoreLists(Then<bool> then);
void senderToBuyScoreGoods(const ScoreGoods& item, int num,
                           Then<const pb::ScoreRedeemResponse&> then);

} // namespace PublicApi
