#include "rules/Api.hpp"
#include "rules/Errors.hpp"
#include "rules/Goods.hpp"
#include "server/Belongings.hpp"
#include "server/Features.hpp"
#include "server/Server.hpp"
#include "server/Time.hpp"
#include "server/activity.hpp"
#include "server/mail.hpp"

#include <algorithm>

namespace server {

namespace {

// A pack that counts several times over is sold once. Then the plain one of its level is.
bool isOffered(const Definitions& rules, const Player& player, const define::Iap& goods)
{
    const auto waits = [&](const define::Iap& pack) {
        return pack.first_multiple > 1 && !player.packs().contains(pack.id);
    };
    if (goods.first_multiple > 1) return waits(goods);
    return std::ranges::none_of(rules.iaps, [&](const auto& entry) {
        return entry.second.pack_level == goods.pack_level && waits(entry.second);
    });
}

// What came in counts towards the VIP level and the activities about recharging.
void countRecharge(const Definitions& rules, Player& player, int yuan)
{
    auto& info = *player.mutable_info();
    info.set_accumulatedrecharge(info.accumulatedrecharge() + yuan);
    for (const auto& [id, vip] : rules.vips)
        if (info.accumulatedrecharge() >= vip.cash) info.set_vip(std::max(info.vip(), vip.level));

    countTowards(rules, player, activity::recharged, yuan);
    if (!isRunning(rules, activity::singleRecharge, player.seen())) return;
    pb::ActivityTimesPB* reached = nullptr;
    for (auto& rung : *progressOf(rules, player, activity::singleRecharge).mutable_times())
        if (rung.value() <= yuan && (!reached || rung.value() > reached->value())) reached = &rung;
    if (reached) reached->set_alltimes(reached->alltimes() + 1);
}

// The small pack holds goods, all others diamonds.
void unpack(const Definitions& rules, Player& player, const define::Iap& goods)
{
    Belongings belongings(rules, player);
    if (goods.pack_level != pack::small) {
        // Whoever could order a pack that counts several times over was promised that. It holds for
        // a second order too, if the first was paid and its receipt came late.
        const int times = std::max(1, goods.first_multiple);
        belongings.give(pb::DefineRewardItem::CASH, 0,
                        goods.new_amount * times + goods.present_amount);
        return;
    }
    if (const auto* contents = activityRow(rules, activity::rechargePack, 1))
        for (const auto& line : contents->reward_list)
            giveOrSend(rules, player, line.type, line.id, line.amount());
    progressOf(rules, player, activity::rechargePack).set_complete(0, 0);
}

void deliver(const Definitions& rules, Player& player, int pack, std::int64_t now)
{
    const auto& goods = rules.iaps.get(pack);
    unpack(rules, player, goods);
    (*player.mutable_packs())[pack] += 1;
    if (goods.pack_level == pack::monthCard)
        player.set_month_card(startOfDay(std::max(player.month_card(), now), daysOfMonthCard));
    countRecharge(rules, player, static_cast<int>(goods.new_price));
}

} // namespace

void answerRecharge(Server& server)
{
    const auto& rules = server.rules;

    server.on(api::RechargeDiamond,
              [&](Player& player, const pb::CommonRequest&, pb::ProductListResponse& reply) {
                  for (const auto& [id, goods] : rules.iaps) {
                      if (!isOffered(rules, player, goods)) continue;
                      auto& product = *reply.add_product_list();
                      product.set_id(goods.id);
                      product.set_pack_level(goods.pack_level);
                  }
              });

    server.on(api::PurchaseDiamond, [&](Player& player, const pb::ProductPurchaseRequest& request,
                                        pb::ProductPurchaseResponse& reply) {
        const auto& goods = rules.iaps.get(request.id());
        require(goods.new_price == request.rmb_num() && isOffered(rules, player, goods), 5001);
        require(goods.pack_level != pack::small || !player.packs().contains(goods.id), 5007);
        const int order = player.last_order() + 1;
        player.set_last_order(order);
        (*player.mutable_orders())[order] = goods.id;
        reply.set_sid(order);
    });

    // No shop stands behind this server, so any receipt will do. A receipt that comes again,
    // because the client never heard of the first answer, is right and gives nothing.
    server.on(api::PurchaseValidate,
              [&](Player& player, const pb::ValidatePurchaseRequest& request, pb::CommonResponse&) {
                  require(!request.receipt().empty() && request.sid() >= 1 &&
                              request.sid() <= player.last_order(),
                          error::invalidReceipt);
                  const auto order = player.orders().find(request.sid());
                  if (order == player.orders().end()) return;
                  deliver(rules, player, order->second, server.now());
                  player.mutable_orders()->erase(request.sid());
              });
}

} // namespace server
