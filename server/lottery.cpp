/*
 * Draws prizes from two weighted pools, one paid in coins and one in tickets, and tells a player
 * beforehand what a draw costs. draw settles the price or the free turn first, then picks each
 * prize with drawFrom and hands it over with give, which also writes its line of the reply. Both
 * handlers go by isFree and the times in free_draws, so the list and the draw follow the same
 * rule.
 */
#include "rules/Api.hpp"
#include "rules/Goods.hpp"
#include "rules/Limits.hpp"
#include "rules/Tasks.hpp"
#include "server/Belongings.hpp"
#include "server/Features.hpp"
#include "server/Server.hpp"
#include "server/heroes.hpp"
#include "server/mail.hpp"
#include "server/quest.hpp"

#include <algorithm>

namespace server {

namespace {

using Kind = pb::DefineItemPB;

// Each prize comes up in proportion to its weight. With weights 5, 3 and 2 and a ball of 6, the
// first prize takes off 5, and the remaining 1 is below 3, so the second wins. The pool needs a
// total weight above zero, or the remainder would divide by zero.
const define::Lottery& drawFrom(Server& server, const std::string& pool)
{
    int weights = 0;
    for (const auto& [id, prize] : server.rules.lotteries)
        if (prize.pool == pool) weights += prize.weight;
    int ball = static_cast<int>(server.random() % weights);
    for (const auto& [id, prize] : server.rules.lotteries) {
        if (prize.pool != pool) continue;
        if (ball < prize.weight) return prize;
        ball -= prize.weight;
    }
    throw std::logic_error("the ball fell beside the pool");
}

// In place of a hero who is there already come half of the souls that it would take to call him.
void welcome(const Definitions& rules, Player& player, const define::Card& hero,
             pb::DeltaItemPB& line)
{
    if (!ownsHero(player, hero.card_type)) {
        addHero(rules, player, hero.card_type, hero.star);
        return;
    }
    const int soul = hero.decompose_setting->item_id;
    // Whole numbers: half of 25 souls is 12.
    const int num = rules.items.get(soul).compose_setting->soul_num / 2;
    giveOrSend(rules, player, pb::DefineRewardItem::PROP, soul, num);
    // Overwrites the card that give has put in the line, so the reply names what the player really
    // receives.
    line.set_type(Kind::TYPE_ITEM);
    line.set_item_id(soul);
    line.set_num(num);
}

void give(const Definitions& rules, Player& player, const define::Lottery& prize,
          pb::DeltaItemPB& line)
{
    line.set_type(prize.type);
    line.set_item_id(prize.reward_id);
    line.set_num(prize.num);
    switch (prize.type) {
    case Kind::TYPE_CARD: welcome(rules, player, rules.cards.get(prize.reward_id), line); break;
    case Kind::TYPE_EQUIP:
        line.set_sid(
            Belongings(rules, player).give(pb::DefineRewardItem::EQPT, prize.reward_id, 1).sid());
        break;
    default: giveOrSend(rules, player, pb::DefineRewardItem::PROP, prize.reward_id, prize.num);
    }
}

// No entry means that no free draw has been taken yet, which counts as free.
bool isFree(const Player& player, const std::string& pool, std::int64_t now)
{
    const auto next = player.free_draws().find(pool);
    return next == player.free_draws().end() || next->second <= now;
}

void draw(Server& server, Player& player, const pb::DrawLotteryRequest& request,
          pb::DrawLotteryResponse& reply)
{
    // The presence of is_free_coin, not its value, picks the pool: a paid coin draw sends it as
    // false.
    const bool forCoins = request.has_is_free_coin();
    const std::string pool = forCoins ? "coin" : "ticket";
    const auto& terms = server.rules.lotteryPools.get(pool);
    const bool free = forCoins ? request.is_free_coin() : request.is_free_ticket();
    const int draws = free ? 1 : forCoins ? request.coin_unit() : request.ticket_unit();
    require(draws >= 1 && draws <= limit::draws, 6101);

    if (free) {
        require(isFree(player, pool, server.now()), 6102);
        (*player.mutable_free_draws())[pool] = server.now() + terms.free_seconds;
    } else {
        // The price in the request has to match the rules, so a client with an outdated price is
        // refused before anything is charged.
        require((forCoins ? request.coin_price() : request.ticket_price()) == terms.price, 6101);
        Belongings belongings(server.rules, player);
        if (forCoins) {
            // Each coin ticket replaces the price of one draw. At 100 coins, ten draws with three
            // tickets cost 700.
            const int tickets = std::min(draws, belongings.count(item::coinTicket));
            const int price = terms.price * (draws - tickets);
            require(player.info().coin() >= price, 6103);
            belongings.payCoin(price);
            reply.set_cost_coin(-price);
            belongings.take(item::coinTicket, tickets);
            reply.set_item_id(item::coinTicket);
            reply.set_item_num(tickets);
        } else {
            const int price = terms.price * draws;
            require(belongings.count(item::lotteryTicket) >= price, 6111);
            belongings.take(item::lotteryTicket, price);
            reply.set_item_id(item::lotteryTicket);
            reply.set_item_num(price);
        }
    }
    // A new hero drawn twice in one go is added the first time and comes as souls the second,
    // since give changes the player at once.
    for (int i = 0; i < draws; ++i)
        give(server.rules, player, drawFrom(server, pool), *reply.add_items());
    countTask(server.rules, player, task::draw, 0, draws);
}

} // namespace

void answerLottery(Server& server)
{
    server.on(api::LotListQuest, [&](Player& player, const pb::CommonRequest&,
                                     pb::LotteryListResponse& reply) {
        const auto& coins = server.rules.lotteryPools.get("coin");
        const auto& tickets = server.rules.lotteryPools.get("ticket");
        const auto secondsToFree = [&](const std::string& pool) {
            // at() finds an entry here, because isFree is true for a pool without one.
            return isFree(player, pool, server.now())
                       ? 0
                       : static_cast<int>(player.free_draws().at(pool) - server.now());
        };
        reply.set_coin_price(coins.price);
        reply.set_is_free_coin(secondsToFree("coin") == 0);
        reply.set_coin_free_time_seconds(secondsToFree("coin"));
        const Belongings belongings(server.rules, player);
        // Same reckoning as in draw: 950 coins at 100 each and 3 tickets allow 9 + 3 = 12 draws,
        // unless limit::draws is lower.
        reply.set_coin_max_unit(std::min(limit::draws, player.info().coin() / coins.price +
                                                           belongings.count(item::coinTicket)));
        reply.set_ticket_price(tickets.price);
        reply.set_is_free_ticket(secondsToFree("ticket") == 0);
        reply.set_ticket_free_time_seconds(secondsToFree("ticket"));
        reply.set_ticket_max_unit(
            std::min(limit::draws, belongings.count(item::lotteryTicket) / tickets.price));
    });

    server.on(api::LotteryQuest,
              [&](Player& player, const pb::DrawLotteryRequest& request,
                  pb::DrawLotteryResponse& reply) { draw(server, player, request, reply); });
}

} // namespace server
