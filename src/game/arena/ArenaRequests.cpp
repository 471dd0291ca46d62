// What the client asks the server about the arena and its score shop.

#include "game/arena/ArenaRequests.hpp"

#include "game/account/Rewards.hpp"
#include "game/arena/arenaBattleStart.hpp"
#include "game/arena/arenaPlayer.hpp"
#include "game/arena/arenaRanklists.hpp"
#include "game/arena/scoreItem.hpp"
#include "game/bulletin/BulletinManager.hpp"
#include "game/net/Ask.hpp"
#include "game/player/PlayerInfo.hpp"
#include "rules/Bulletins.hpp"

// The reply goes into the same session object that holds the reset price and the arena score,
// which the requests further down read and change.
void PublicApi::sendPlayersInfo(Then<bool> then)
{
    const auto change = [](const pb::ArenaPlayerListResponse& reply) {
        app.GameSession->getArenaPlayers().reviceData(reply);
    };
    ask(api::ArenaPlayerList, nothing, change, then);
}

void PublicApi::sendRanklistPlayersInfo(Then<bool> then)
{
    const auto change = [](const pb::ArenaRankListResponse& reply) {
        app.GameSession->getArenaRanklists().getPlayers(reply);
    };
    ask(api::ArenaRankList, nothing, change, then);
}

// --- Fights

void PublicApi::sendArenaBattleStart(const arenaPlayerPB& opponent, const arenaPlayerPB& player,
                                     Then<const pb::ArenaStartFightResponse&> then)
{
    // The opponent goes in first and the player second, the reverse of the report that ends the
    // fight. ArenaStage::meet tells them apart by id and doesn't depend on this order.
    const auto fill = [&](pb::ArenaStartFightRequest& request) {
        setArenaBattleReqPlayer(*request.add_player(), opponent);
        setArenaBattleReqPlayer(*request.add_player(), player);
    };
    const auto change = [](const pb::ArenaStartFightResponse& reply) {
        PublicApi::receiveArenaBattleInfo(reply);
    };
    ask(api::ArenaStartFight, fill, change, then);
}

// Both the start request and the end report fill their entries here. The report then writes the
// fight's hit points over the cards copied by this method.
void PublicApi::setArenaBattleReqPlayer(pb::ArenaPlayerPB& entry, const arenaPlayerPB& player)
{
    entry.set_player_id(player.player_id);
    entry.set_nickname(player.nickname);
    entry.set_vip(player.vip);
    entry.set_level(player.level);
    for (const FightCard& card : player.join_cards) card.copyTo(*entry.add_join_cards());
    // mutable_join_pet() marks the field as present by being called, so it has to stay inside this
    // check, or a player without a pet would be sent with an empty one.
    if (player.join_pet) {
        pb::PetPB& pet = *entry.mutable_join_pet();
        pet.set_pet_id(player.join_pet->pet_id());
        pet.set_star(player.join_pet->star());
        pet.set_level(player.join_pet->level());
        pet.set_exp(player.join_pet->exp());
        pet.set_mood(player.join_pet->mood());
        pet.set_pid(player.join_pet->pid());
    }
    entry.set_rank(player.rank);
    entry.set_defense_power(player.defense_power);
    entry.set_win_times(player.win_times);
    entry.set_arena_score(player.arena_score);
    entry.set_status(player.status);
}

// ArenaStage::meet and UIArenaBattle::enter read the fighters from this object, so it must be
// filled before either of them runs.
void PublicApi::receiveArenaBattleInfo(const pb::ArenaStartFightResponse& fight)
{
    app.GameSession->getArenaBattleStart().reviceBattleInfo(fight);
}

// Everybody hears of a long row of wins.
static void announceWins(const pb::ArenaEndFightResponse& reply)
{
    const PlayerInfo& me = app.GameSession->getPlayerInfo();
    for (const pb::ArenaPlayerPB& player : reply.player()) {
        // Other entries are passed over, so a rival's row of wins isn't announced under the
        // player's name.
        if (player.player_id() != me.player_id) continue;
        pb::ParametersPB parameters;
        parameters.set_nickname(me.nickname);
        parameters.set_times(player.win_times());
        app.BulletinManager->addIfReached(bulletin::winsInARow, player.win_times(), parameters);
    }
}

void PublicApi::sendArenaEndFight(const pb::ArenaEndFightRequest& request, bool isWin,
                                  Then<const pb::ArenaEndFightResponse&> then)
{
    const auto change = [isWin](const pb::ArenaEndFightResponse& reply) {
        if (isWin) announceWins(reply);
    };
    send(api::ArenaEndFight, request, change, then);
}

void PublicApi::resetArenaTime(Then<bool> then)
{
    // Read once, so the price sent and the price deducted agree even if the record changes in
    // between. With a price of 20 and a reply of 40, the request says 20, the player pays 20, and
    // 40 is stored for the next reset.
    const int price = app.GameSession->getArenaPlayers().resetCash;
    const auto fill = [price](pb::ArenaResetTimeRequest& request) {
        request.set_reset_cash(price);
    };
    const auto change = [price](const pb::ArenaResetTimeResponse& reply) {
        app.GameSession->getPlayerInfo().delPlayerCash(price);
        arenaPlayer& arena = app.GameSession->getArenaPlayers();
        arena.resetCash = reply.reset_cash();
        arena.bufferTime = 0;
    };
    ask(api::ArenaResetTime, fill, change, then);
}

// --- The score shop

void PublicApi::senderTOGetScoreLists(Then<bool> then)
{
    const auto change = [](const pb::ArenaRedeemListResponse& reply) {
        app.GameSession->getScoreItem().reviceRsp(reply);
    };
    ask(api::ArenaScoreItemList, nothing, change, then);
}

void PublicApi::senderToBuyScoreGoods(const ScoreGoods& item, int num,
                                      Then<const pb::ScoreRedeemResponse&> then)
{
    const auto fill = [&](pb::ScoreRedeemRequest& request) {
        request.set_id(item.id);
        request.set_num(num);
        // The total, not the price of one: 3 pieces at 50 each send 150.
        request.set_score_cost(num * item.score_cost);
    };
    const auto change = [](const pb::ScoreRedeemResponse& reply) {
        // Takes off the cost that the reply names, not the product that was sent.
        app.GameSession->getArenaPlayers().arenaScore -= reply.score_cost();
        takeRewards(reply.reward_list());
    };
    ask(api::ArenaBuyScoreItem, fill, change, then);
}
