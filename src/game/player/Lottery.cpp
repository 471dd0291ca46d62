/*
 * Takes over the server's prices, limits and waiting times for both draws, then brings the
 * reminders in line with them.
 */
#include "game/player/Lottery.hpp"

#include "Lottery.pb.h"
#include "game/player/Push.hpp"

void Lottery::setList(const pb::LotteryListResponse& reply)
{
    coin_price = reply.coin_price();
    coin_max_unit = reply.coin_max_unit();
    is_free_coin = reply.is_free_coin();
    coin_free_time_seconds = reply.coin_free_time_seconds();
    ticket_price = reply.ticket_price();
    ticket_max_unit = reply.ticket_max_unit();
    is_free_ticket = reply.is_free_ticket();
    ticket_free_time_seconds = reply.ticket_free_time_seconds();
    // Has to come last, since it reads the flags and seconds set above.
    updateLotteryPush();
}

void Lottery::updateLotteryPush() const
{
    // A draw that is free already needs no reminder, so its key is cancelled.
    const auto plan = [](const char* key, bool free, int seconds) {
        if (free)
            push::cancel(key);
        else
            push::plan(key, seconds);
    };
    plan("CoinFreeLottery", is_free_coin == 1, coin_free_time_seconds);
    plan("CashFreeLottery", is_free_ticket == 1, ticket_free_time_seconds);
}
