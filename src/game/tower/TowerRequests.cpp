// What the client asks the server about the tower's ladder.

#include "game/tower/TowerRequests.hpp"

#include "game/account/Rewards.hpp"
#include "game/net/Ask.hpp"
#include "game/player/PlayerInfo.hpp"
#include "game/tower/HeavenRushTower.hpp"
#include "rules/Tower.hpp"

// The changes below write through this to the record the tower's screens read, so it has to stay a
// reference.
static HeavenRushTower& ladder()
{
    return towerRecords();
}

void PublicApi::getTowerRankList(Then<const pb::HeavenRushTowerRankListResponse&> then)
{
    const auto fill = [](pb::HeavenRushTowerRankListRequest& request) {
        request.set_from_rank(1);
        request.set_to_rank(tower::shownPlaces);
    };
    // Only the player's own record is kept. The ranking itself goes to the caller and is not
    // stored.
    const auto change = [](const pb::HeavenRushTowerRankListResponse& reply) {
        ladder().player_info = reply.player_info();
    };
    ask(api::HeavenRushTowerRankList, fill, change, then);
}

void PublicApi::getTowerHistory(Then<const pb::HeavenRushTowerGetOpponentListResponse&> then)
{
    const auto fill = [](pb::HeavenRushTowerGetOpponentListRequest& request) {
        request.set_how_many(tower::shownFights);
    };
    // The history shares its message types with matchTower and differs by the api entry. Nothing
    // is stored, since the stored opponents are the ones to choose from.
    ask(api::HeavenRushTowerBattleHistory, fill, nothing, then);
}

// With 0 this asks for the free opponents, with any other amount for paid ones.
void PublicApi::matchTower(int cash, Then<bool> then)
{
    const auto fill = [cash](pb::HeavenRushTowerGetOpponentListRequest& request) {
        request.set_how_many(tower::opponents);
        request.set_spend_cash(cash);
    };
    const auto change = [cash](const pb::HeavenRushTowerGetOpponentListResponse& reply) {
        auto& defenders = ladder().defenders_info;
        const auto& opponents = reply.opponent_list_info();
        defenders.data = {opponents.begin(), opponents.end()};
        // A paid set costs its diamonds and leaves the flag alone. Only the free request has to
        // set it, and openTowerMatch makes that one before a paid change is on offer.
        if (cash)
            app.GameSession->getPlayerInfo().delPlayerCash(cash);
        else
            defenders.is_free_update = true;
    };
    ask(api::HeavenRushTowerMatch, fill, change, then);
}

void PublicApi::sendTowerEndFight(const pb::HeavenRushTowerEndFightRequest& report,
                                  Then<const pb::HeavenRushTowerEndFightResponse&> then)
{
    // After a defeat the same opponents are offered again.
    const bool lost = report.battle_result() == report.BATTLE_RESULT_TYPE_LOSE;
    const auto change = [lost](const pb::HeavenRushTowerEndFightResponse& reply) {
        ladder().player_info = reply.player_info();
        // After a win or a draw the flag falls, and the next openTowerMatch has to ask for new
        // opponents.
        if (!lost) ladder().defenders_info.is_free_update = false;
    };
    send(api::HeavenRushTowerEndFight, report, change, then);
}

void PublicApi::buyTowerChallenges(Then<bool> then)
{
    const auto fill = [](pb::HeavenRushTowerQuickPurchaseRequest& request) {
        request.set_cash(tower::challengesCash);
    };
    // Only the data part of the record is replaced, which holds the challenge counts. Rank, score
    // and honour stay as they were.
    const auto change = [](const pb::HeavenRushTowerQuickPurchaseResponse& reply) {
        app.GameSession->getPlayerInfo().delPlayerCash(tower::challengesCash);
        *ladder().player_info.mutable_data() = reply.data();
    };
    ask(api::HeavenRushTowerQuickPurchase, fill, change, then);
}

// --- The honour shop

void PublicApi::getHonourGoods(Then<const pb::HeavenRushTowerGetHonorShopGoodsListResponse&> then)
{
    ask(api::HeavenRushTowerGetHonorShopGoodsList, nothing, nothing, then);
}

void PublicApi::exchangeHonour(const pb::HeavenRushTowerRedeemGoodsPB& goods, Then<bool> then)
{
    const auto fill = [&](pb::HeavenRushTowerExchangeHonorShopGoodsRequest& request) {
        request.set_index(goods.index());
        request.set_price(goods.price());
    };
    const auto change = [](const pb::HeavenRushTowerExchangeHonorShopGoodsResponse& reply) {
        auto& player = ladder().player_info;
        // The price comes from the reply and not from the card, so the balance follows the server:
        // 500 honour and a replied price of 120 leave 380.
        player.set_honor(player.honor() - reply.price());
        takeRewards(reply.reward_list());
    };
    ask(api::HeavenRushTowerExchangeHonorShopGoods, fill, change, then);
}
