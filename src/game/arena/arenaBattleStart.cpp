/*
 * Keeps the fight that the server has started: both sides, its times, and the opponent's heroes by
 * card type.
 */
#include "game/arena/arenaBattleStart.hpp"

#include "Arena.pb.h"
#include "game/App.hpp"
#include "game/common/Find.hpp"

void arenaBattleStart::reviceBattleInfo(const pb::ArenaStartFightResponse& reply)
{
    players = {reply.player().begin(), reply.player().end()};
    playSecond = reply.playsecond();
    timestamp = reply.timestamp();
    player_cardinfo.clear();
    for (const pb::ArenaPlayerPB& player : reply.player()) {
        // Both sides may field the same card type, and the player's own card would then take the
        // opponent's place in the map.
        if (player.player_id() == app.GameSession->getPlayerID()) continue;
        for (const pb::FightCardPB& card : player.join_cards())
            player_cardinfo.insert_or_assign(card.card_type(), CardInfo(card));
    }
}

const CardInfo* arenaBattleStart::getSlaveCard(int card_type) const
{
    return findIn(player_cardinfo, card_type);
}
