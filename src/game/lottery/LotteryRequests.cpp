// What the client asks the server about the draws.

#include "game/lottery/LotteryRequests.hpp"

#include "game/account/Rewards.hpp"
#include "game/bulletin/BulletinManager.hpp"
#include "game/net/Ask.hpp"
#include "game/player/Belongings.hpp"
#include "game/player/GameData.hpp"
#include "game/player/Lottery.hpp"
#include "game/player/PlayerInfo.hpp"
#include "rules/Bulletins.hpp"

// UILottery::refresh() updates its pools from the record in its callback, so the new list has to
// be stored by then.
void PublicApi::Send_Quest_Lottery(Then<bool> then)
{
    const auto change = [](const pb::LotteryListResponse& reply) {
        app.GameSession->getLottery().setList(reply);
    };
    ask(api::LotListQuest, nothing, change, then);
}

// One of the two draws. The fields of the other stay unset.
static void fillDraw(pb::DrawLotteryRequest& request, bool forCoins, int times)
{
    const Lottery& prices = app.GameSession->getLottery();
    // The price sent is that of a single draw, not the sum: 5 draws at 100 send price 100 and unit
    // 5. A free draw sends price 0, the flag and unit 0.
    const bool free = times == 0;
    if (forCoins) {
        request.set_coin_price(free ? 0 : prices.coin_price);
        request.set_is_free_coin(free);
        request.set_coin_unit(times);
    } else {
        request.set_ticket_price(free ? 0 : prices.ticket_price);
        request.set_is_free_ticket(free);
        request.set_ticket_unit(times);
    }
}

// Tells everybody of a prize that is worth it.
static void announce(const pb::DeltaItemPB& prize)
{
    // The nickname is the same for all kinds of prize; each branch adds what its own message
    // needs. A prize whose definition isn't found is passed over silently.
    pb::ParametersPB parameters;
    parameters.set_nickname(app.player().nickname);
    if (prize.type() == pb::DefineItemPB::TYPE_CARD) {
        const define::Card* const hero = app.GameData->cards.find(prize.item_id());
        if (!hero) return;
        parameters.set_star(hero->star);
        parameters.set_card_name(hero->card_name);
        // For a hero the star is handed over as the value to be compared, while equipment and
        // items carry a flag of their own in their definition.
        app.BulletinManager->addIfReached(bulletin::starRisen, hero->star, parameters);
    } else if (prize.type() == pb::DefineItemPB::TYPE_EQUIP) {
        const define::Equip* const equip = app.GameData->equips.find(prize.item_id());
        if (!equip || equip->system_broadcast != bulletin::announced) return;
        parameters.set_equip_name(equip->name);
        app.BulletinManager->addMessage(bulletin::equipDrawn, parameters);
    } else if (const define::Item* const item = app.GameData->items.find(prize.item_id())) {
        if (item->system_broadcast != bulletin::announced) return;
        parameters.set_item_name(item->name);
        parameters.set_num(prize.num());
        app.BulletinManager->addMessage(bulletin::itemDrawn, parameters);
    }
}

// Books the draw in the player's data before the prizes are announced. What was paid comes from
// the reply and not from the prices that were sent, so the server has the last word.
void PublicApi::drawLottery(bool forCoins, int times, Then<const pb::DrawLotteryResponse&> then)
{
    const auto fill = [=](pb::DrawLotteryRequest& request) { fillDraw(request, forCoins, times); };
    const auto change = [](const pb::DrawLotteryResponse& reply) {
        // A reply of -500 turns 2000 coins into 1500.
        app.player().addPlayerCoin(reply.cost_coin()); // a price is negative
        spendItem(reply.free_item_id(), reply.free_item_num());
        spendItem(reply.item_id(), reply.item_num());
        takeGoods(reply.items());
        // Announcing belongs to the booking and not to the caller's callback, so it doesn't depend
        // on how or whether a screen shows the prizes.
        for (const pb::DeltaItemPB& prize : reply.items()) announce(prize);
    };
    ask(api::LotteryQuest, fill, change, then);
}
