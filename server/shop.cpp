#include "rules/Api.hpp"
#include "rules/Limits.hpp"
#include "rules/Tasks.hpp"
#include "server/Belongings.hpp"
#include "server/Features.hpp"
#include "server/Server.hpp"
#include "server/Time.hpp"
#include "server/quest.hpp"

#include <algorithm>
#include <functional>

namespace server {

namespace {

enum Shelf
{
    equipment = 1,
    books = 2,
    items = 3,
    vipGifts = 4,
};

constexpr int onOffer = 8; // goods on the shop's first page

int priceOf(const define::Store& goods, std::int64_t now)
{
    const define::Date date = dateOf(localTime(now));
    const bool sale = goods.discount_start_time <= date && date <= goods.discount_end_time;
    return sale ? goods.cash_discount_price : goods.cash;
}

bool mayBuy(const define::Store& goods, const Player& player)
{
    switch (goods.restrict_way) {
    case 1: return player.info().level() >= goods.require_num;
    case 2: return player.info().vip() >= goods.require_num;
    default: return true;
    }
}

// Gifts for VIPs are bought once each.
bool mayBuyMore(const define::Store& goods, const Player& player)
{
    return goods.big_type != vipGifts || !player.bought().contains(goods.id);
}

void offer(const define::Store& goods, const Player& player, auto& entry)
{
    entry.set_can_buy(mayBuy(goods, player) && mayBuyMore(goods, player));
    entry.set_can_buy_more(mayBuyMore(goods, player));
}

void offerItem(const Definitions& rules, const define::Store& goods, const Player& player,
               auto* list)
{
    auto& entry = *list->Add();
    entry.set_item_id(goods.id);
    entry.set_bag_item_type(rules.items.get(goods.id).type);
    offer(goods, player, entry);
}

void offerEquipment(const define::Store& goods, const Player& player, auto* list)
{
    auto& entry = *list->Add();
    entry.set_equip_id(goods.id);
    entry.set_level(1);
    entry.set_bag_item_type(pb::DefineItemPB::TYPE_EQUIP);
    offer(goods, player, entry);
}

bool isCheaperNow(const define::Store& goods, std::int64_t now)
{
    return priceOf(goods, now) < goods.cash;
}

// What the main hero can put on at once, the best of it first.
std::vector<const define::Store*> clothesFor(const Definitions& rules, const Player& player)
{
    const auto& hero = player.info().maincard().cardinfo();
    const int role = rules.cards.get(define::Card::id(hero.star(), hero.card_type())).role_type;
    std::vector<const define::Store*> clothes;
    for (const auto& [id, goods] : rules.store) {
        if (goods.big_type != equipment || !mayBuy(goods, player)) continue;
        const int wearer = rules.equips.get(goods.id).role_type;
        if (wearer == 0 || wearer == role) clothes.push_back(&goods);
    }
    std::ranges::stable_sort(clothes, std::greater(), [](const define::Store* goods) {
        return std::pair(goods->require_num, goods->cash);
    });
    return clothes;
}

// The shop's first page: what is cheaper just now, something to wear, and a gift for VIPs.
std::vector<const define::Store*> choosePromotion(const Definitions& rules, const Player& player,
                                                  std::int64_t now)
{
    std::vector<const define::Store*> chosen;
    const define::Store* gift = nullptr;
    for (const auto& [id, goods] : rules.store) {
        if (isCheaperNow(goods, now)) chosen.push_back(&goods);
        const bool open =
            goods.big_type == vipGifts && mayBuy(goods, player) && mayBuyMore(goods, player);
        if (open && (!gift || goods.require_num < gift->require_num)) gift = &goods;
    }
    const std::size_t places = onOffer - (gift ? 1 : 0);
    for (const define::Store* const goods : clothesFor(rules, player))
        if (!isCheaperNow(*goods, now)) chosen.push_back(goods);
    chosen.resize(std::min(chosen.size(), places));
    if (gift) chosen.push_back(gift);
    return chosen;
}

void buy(Server& server, Player& player, const pb::StorePurchaseRequest& request,
         pb::StorePurchaseResponse& reply)
{
    const auto& goods = server.rules.store.get(request.id());
    require(request.num() >= 1 && request.num() <= std::max(1, goods.buy_max_num), 6001);
    require(goods.rmb == 0 && mayBuy(goods, player) && mayBuyMore(goods, player), 6001);
    const int price = priceOf(goods, server.now()) * request.num();
    require(price > 0 && request.cash() == price && request.coin() == 0, 6001);

    Belongings belongings(server.rules, player);
    const bool isEquipment = goods.big_type == equipment;
    require(isEquipment || belongings.count(goods.id) + request.num() <= limit::stack, 6603);
    belongings.payCash(price);
    for (int piece = 0; piece < (isEquipment ? request.num() : 1); ++piece) {
        const auto line =
            belongings.give(isEquipment ? pb::DefineRewardItem::EQPT : pb::DefineRewardItem::PROP,
                            goods.id, isEquipment ? 1 : request.num());
        auto& item = *reply.add_items();
        item.set_type(isEquipment ? pb::DefineItemPB::TYPE_EQUIP : pb::DefineItemPB::TYPE_ITEM);
        item.set_item_id(goods.id);
        item.set_num(line.num());
        item.set_sid(line.sid());
    }
    (*player.mutable_bought())[goods.id] += request.num();
    countTask(server.rules, player, task::buy, goods.id, request.num());
    reply.set_cash(price);
}

} // namespace

void answerShop(Server& server)
{
    const auto& rules = server.rules;
    const auto fill = [&](const Player& player, int shelf, auto* list) {
        for (const auto& [id, goods] : rules.store)
            if (goods.big_type == shelf) offerItem(rules, goods, player, list);
    };

    server.on(api::ShopPromotionList,
              [&](Player& player, const pb::CommonRequest&, pb::StorePromotionListResponse& reply) {
                  for (const auto* goods : choosePromotion(rules, player, server.now()))
                      if (goods->big_type == equipment)
                          offerEquipment(*goods, player, reply.mutable_equip_list());
                      else
                          offerItem(rules, *goods, player, reply.mutable_item_list());
              });

    server.on(api::ShopEquipList,
              [&](Player& player, const pb::CommonRequest&, pb::StoreEquipListResponse& reply) {
                  for (const auto& [id, goods] : rules.store)
                      if (goods.big_type == equipment)
                          offerEquipment(goods, player, reply.mutable_equip_list());
              });
    server.on(api::ShopItemList,
              [=](Player& player, const pb::CommonRequest&, pb::StoreItemListResponse& reply) {
                  fill(player, items, reply.mutable_item_list());
              });
    server.on(api::ShopSkillBookList,
              [=](Player& player, const pb::CommonRequest&, pb::StoreSkillbookListResponse& reply) {
                  fill(player, books, reply.mutable_item_list());
              });
    server.on(api::ShopVIPGiftList,
              [=](Player& player, const pb::CommonRequest&, pb::StoreVipGiftListResponse& reply) {
                  fill(player, vipGifts, reply.mutable_item_list());
              });

    server.on(api::FastBuy, [&](Player& player, const pb::QuickPurchaseListRequest& request,
                                pb::QuickPurchaseListResponse& reply) {
        for (const auto& [id, goods] : rules.store) {
            if (goods.big_type == equipment || goods.big_type == vipGifts) continue;
            if (request.item_id() ? goods.id == request.item_id()
                                  : rules.items.get(goods.id).type == request.type())
                offerItem(rules, goods, player, reply.mutable_item_list());
        }
    });

    server.on(api::ShopPurchase,
              [&](Player& player, const pb::StorePurchaseRequest& request,
                  pb::StorePurchaseResponse& reply) { buy(server, player, request, reply); });
}

} // namespace server
