/*
 * Replaces the ranklist with the one the server sent, sorted by rank.
 */
#include "game/arena/arenaRanklists.hpp"

#include "Arena.pb.h"
#include "game/App.hpp"

void arenaRanklists::getPlayers(const pb::ArenaRankListResponse& reply)
{
    players = {reply.player_list().begin(), reply.player_list().end()};
    GameSession::arenaPlayersSortByRank(players);
}
