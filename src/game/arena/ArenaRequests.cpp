// What the client asks the server about the arena and its score shop.

#include "game/arena/arenaBattleStart.hpp"
#include "game/arena/arenaPlayer.hpp"
#include "game/arena/arenaRanklists.hpp"
#include "game/arena/scoreItem.hpp"
#include "game/bulletin/BulletinManager.hpp"
#include "game/net/Ask.hpp"
#include "game/player/PlayerInfo.hpp"

void PublicApi::sendPlayersInfo(Then<> then)
{
    ask(api::ArenaPlayerList, [then](const pb::ArenaPlayerListResponse& reply) {
        if (agreed(reply)) app.GameSession->getArenaPlayers().reviceData(reply);
        then();
    });
}

void PublicApi::sendRanklistPlayersInfo(Then<> then)
{
    ask(api::ArenaRankList, [then](const pb::ArenaRankListResponse& reply) {
        if (agreed(reply)) app.GameSession->getArenaRanklists().getPlayers(reply);
        then();
    });
}

// --- Fights

void PublicApi::sendArenaBattleStart(const arenaPlayerPB& opponent, const arenaPlayerPB& player,
                                     Then<const pb::ArenaStartFightResponse&> then)
{
    const auto fill = [&](pb::ArenaStartFightRequest& request) {
        setArenaBattleReqPlayer(*request.add_player(), opponent);
        setArenaBattleReqPlayer(*request.add_player(), player);
    };
    ask(api::ArenaStartFight, fill, [then](const pb::ArenaStartFightResponse& reply) {
        if (agreed(reply)) app.PublicApi->receiveArenaBattleInfo(reply);
        then(reply);
    });
}

void PublicApi::setArenaBattleReqPlayer(pb::ArenaPlayerPB& entry, const arenaPlayerPB& player) const
{
    entry.set_player_id(player.player_id);
    entry.set_nickname(player.nickname);
    entry.set_vip(player.vip);
    entry.set_level(player.level);
    for (const FightCard& card : player.join_cards) card.copyTo(*entry.add_join_cards());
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

void PublicApi::receiveArenaBattleInfo(const pb::ArenaStartFightResponse& fight)
{
    app.GameSession->getArenaBattleStart().reviceBattleInfo(fight);
}

// Everybody hears of a long row of wins.
static void announceWins(const pb::ArenaEndFightResponse& reply)
{
    const PlayerInfo& me = app.GameSession->getPlayerInfo();
    for (const pb::ArenaPlayerPB& player : reply.player()) {
        if (player.player_id() != me.player_id) continue;
        pb::ParametersPB parameters;
        parameters.set_nickname(me.nickname);
        parameters.set_times(player.win_times());
        app.BulletinManager->addIfReached(1007, player.win_times(), parameters);
    }
}

void PublicApi::sendArenaEndFight(const pb::ArenaEndFightRequest& request, bool isWin,
                                  Then<const pb::ArenaEndFightResponse&> then)
{
    const auto take = [then, isWin](const pb::ArenaEndFightResponse& reply) {
        if (!agreed(reply)) return;
        if (isWin) announceWins(reply);
        then(reply);
    };
    app.Proto->send(api::ArenaEndFight, request, {engine::forever, take});
}

// --- The score shop

void PublicApi::senderTOGetScoreLists(Then<> then)
{
    ask(api::ArenaScoreItemList, [then](const pb::ArenaRedeemListResponse& reply) {
        if (agreed(reply)) app.GameSession->getScoreItem().reviceRsp(reply);
        then();
    });
}

void PublicApi::senderToBuyScoreGoods(const ScoreGoods& item, int num,
                                      Then<const pb::ScoreRedeemResponse&> then)
{
    const auto fill = [&](pb::ScoreRedeemRequest& request) {
        request.set_id(item.id);
        request.set_num(num);
        request.set_score_cost(num * item.score_cost);
    };
    ask(api::ArenaBuyScoreItem, fill, [then](const pb::ScoreRedeemResponse& reply) {
        if (!agreed(reply)) return;
        // Equipment comes with the bag, which its screens ask for.
        for (const pb::DefineRewardItem& reward : reply.reward_list())
            if (reward.type() == Consts::RewardType::PROP)
                app.PublicApi->addRewardData(reward.type(), std::atoi(reward.id().c_str()),
                                             reward.num());
        then(reply);
    });
}
