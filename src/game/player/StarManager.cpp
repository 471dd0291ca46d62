/*
 * Keeps three lists: what owned heroes need for their next star, which heroes can be composed from
 * souls, and the souls in hand. Server lists fill them, and progress is passed on to the player's
 * record along the way. Composing a hero charges the price, takes the souls and moves the hero
 * from the composable ones to the owned ones, with a new view in SlaveManager. The outcome stays
 * in fields for others to read.
 */
#include "game/player/StarManager.hpp"

#include "Star.pb.h"
#include "game/App.hpp"
#include "game/common/Find.hpp"
#include "game/player/PlayerInfo.hpp"
#include "game/player/SlaveManager.hpp"
#include "rules/Limits.hpp"

#include <fmt/format.h>

#include <algorithm>
#include <cmath>

void StarManager::setCardList(const pb::CardStarListResponse& reply)
{
    const auto take = [this](const pb::CardPB& card) {
        app.player().takeProgress(card);
        updateUpStarCard(card);
    };
    for (const pb::NpcCardPB& card : reply.ownnpccardlist()) take(card.cardinfo());
    // A reply may come without the main card; an empty one must not be filed under card type 0.
    if (reply.has_maincard()) take(reply.maincard().cardinfo());
}

void StarManager::setNullCard(const pb::NpcCardPB& card)
{
    const pb::CardPB& info = card.cardinfo();
    // Filed by card type, so a newer record for the same hero replaces the old one.
    soulComposeList[info.card_type()] = {
        info.star(), info.card_type(), info.soul_compose().item_id(), info.soul_compose().total()};
}

void StarManager::setItem(const pb::SoulItemPB& item)
{
    // Makes an entry for a new item; a known one is updated in place.
    Debri& debri = debriList[item.item().item_id()];
    debri.init_star = item.init_star();
    debri.item.update(item.item());
}

void StarManager::addDebriNum(const Debri& debri)
{
    // Inserts only if the item is new, and otherwise hands back the entry that is there, whose
    // count then grows up to limit::stack.
    const auto [known, added] = debriList.try_emplace(debri.item.item_id, debri);
    if (added) return;
    int& num = known->second.item.num;
    num = std::min(num + debri.item.num, limit::stack);
}

bool StarManager::removeDebriNum(int item, int num)
{
    Debri* const known = findIn(debriList, item);
    if (!known) return false;
    known->item.num -= num;
    // True tells that the stack is used up and its entry gone. Taking 3 of 5 leaves 2 and gives
    // false, as does an unknown item; taking all 5 gives true.
    if (known->item.num > 0) return false;
    debriList.erase(item);
    return true;
}

const StarManager::Debri* StarManager::getDebriList(int item) const
{
    return findIn(debriList, item);
}

const StarManager::UpgradeStar* StarManager::getUpgradeStarCard(int card_type) const
{
    return findIn(upgradeStarList, card_type);
}

const StarManager::SoulCompose* StarManager::getSoulComposeCard(int card_type) const
{
    return findIn(soulComposeList, card_type);
}

void StarManager::updateUpStarCard(const pb::CardPB& card)
{
    const UpgradeStar next{card.star_upgrade().soul_capcity(), card.star_upgrade().soul_slot()};
    upgradeStarList[card.card_type()] = next;
    // The player's card carries the same two numbers, so both places are written together.
    app.player().setSlaveCardUpStar(card.card_type(), next.soul_capcity, next.soul_slot);
}

bool StarManager::judgementCardUpStar(int pay, int card_type, int cost,
                                      const std::vector<ItemInfo>& souls,
                                      const pb::CardStarUpgradeResponse& reply)
{
    if (pay == Coin) {
        if (reply.spend_coin() != cost) return false;
        app.player().delPlayerCoin(cost);
    } else if (pay == Cash) {
        if (reply.spend_cash() != cost) return false;
        app.player().delPlayerCash(cost);
    }
    if (reply.card_type() != card_type) return false;
    for (std::size_t i = 0; i < static_cast<std::size_t>(reply.item_size()); ++i)
        if (i >= souls.size() || souls[i].num != reply.item(static_cast<int>(i)).num())
            return false;
    return true;
}

bool StarManager::cardStarUpgrade(int card_type, const pb::CardStarUpgradeResponse& reply)
{
    // Only a real rise counts: from 3 to 3 gives false and leaves the player's card alone.
    if (reply.old_star() >= reply.new_star()) return false;
    app.player().addSlaveCardStar(card_type);
    return true;
}

void StarManager::setSoulCompose(const pb::SoulComposeRequest& request,
                                 const pb::SoulComposeResponse& reply)
{
    // A refused request costs neither money nor souls.
    if (reply.response().result() != 1) {
        SoulComposeSucceed = false;
        return;
    }
    switch (request.pay_type()) {
    case pb::SoulComposeRequest::COIN: app.player().delPlayerCoin(request.spend()); break;
    case pb::SoulComposeRequest::CASH: app.player().delPlayerCash(request.spend()); break;
    default:
        fmt::print("a hero was paid for in an unknown way: {}\n",
                   static_cast<int>(request.pay_type()));
        return;
    }
    // Read before addUpStarCard, which deletes this entry.
    const SoulCompose* const wanted = getSoulComposeCard(reply.npc_card().cardinfo().card_type());
    // No more is taken than the hero needs: with 30 in the request and 20 needed, 20 go. For a
    // hero that is not listed, the request's number stands.
    const int used = wanted ? std::min(request.total(), wanted->total) : request.total();
    if (used != 0) removeDebriNum(request.item_id(), used);
    addUpStarCard(reply.npc_card());
    SoulComposeSucceed = true;
    soulComposeStar = reply.npc_card().cardinfo().star();
    soulComposeCard_Type = reply.npc_card().cardinfo().card_type();
}

void StarManager::addUpStarCard(const pb::NpcCardPB& card)
{
    const pb::CardPB& info = card.cardinfo();
    // Once owned, the hero can no longer be composed.
    delSoulComposeCard(info.card_type());
    // Must come before the next two steps: one writes the star needs to the player's card, the
    // other reads that card back and relies on finding it.
    app.player().addSlaveCard(info);
    updateUpStarCard(info);
    app.SlaveManager->setCard(*app.player().getSlaveCard(info.card_type()));
}

double StarManager::round(double value)
{
    // Halves go up for negative values too: 2.5 gives 3 and -2.5 gives -2, where std::round would
    // give -3.
    return std::floor(value + 0.5);
}
