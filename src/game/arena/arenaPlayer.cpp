/*
 * Takes over the server's answer about the arena, replacing all that was held before. The
 * opponents are sorted by rank, since the selection screen fills its places by their index.
 */
#include "game/arena/arenaPlayer.hpp"

#include "Arena.pb.h"
#include "game/App.hpp"

void arenaPlayer::reviceData(const pb::ArenaPlayerListResponse& reply)
{
    arenaScore = reply.arena_score();
    bufferTime = reply.buffer_time();
    defensePower = reply.defense_power();
    rank = reply.rank();
    remainTimes = reply.remain_times();
    resetCash = reply.reset_cash();
    totalTimes = reply.total_times();
    winTimes = reply.win_times();
    players = {reply.player_list().begin(), reply.player_list().end()};
    GameSession::arenaPlayersSortByRank(players);
    currentPlayer = arenaPlayerPB(reply.current_player());
}
