#pragma once

namespace pb {
class LotteryListResponse;
}

// The two draws, one for coins and one for tickets, as the server told last.
class Lottery
{
public:
    int coin_price = 0;
    int coin_max_unit = 0; // draws at once
    int is_free_coin = 0;
    int coin_free_time_seconds = 0; // until the next free one
    int ticket_price = 0;
    int ticket_max_unit = 0;
    int is_free_ticket = 0;
    int ticket_free_time_seconds = 0;

    // How many draws the player chose last.
    int lastCoinNum = 1;
    int lastCashNum = 1; // of the draw for tickets

    void setList(const pb::LotteryListResponse& reply);
    // Plans the messages that tell the player of the next free draws.
    void updateLotteryPush() const;
};
