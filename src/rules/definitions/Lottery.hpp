#pragma once

#include <string>

namespace define {

// Something that the draw can give.
struct Lottery
{
    std::string pool; // "coin" or "ticket"
    int reward_id = 0;
    int type = 0; // pb::DefineItemPB::TYPE: TYPE_ITEM, TYPE_EQUIP or TYPE_CARD
    int num = 1;
    int weight = 0; // among all of its pool

    static void columns(auto& row, auto&& column)
    {
        column("pool", row.pool);
        column("reward_id", row.reward_id);
        column("type", row.type, 0);
        column("num", row.num, 1);
        column("weight", row.weight, 0);
    }
};

// What a draw from a pool costs, in coins or tickets, and how often one is free.
struct LotteryPool
{
    int price = 0;
    int free_seconds = 0;

    static void columns(auto& row, auto&& column)
    {
        column("price", row.price);
        column("free_seconds", row.free_seconds);
    }
};

} // namespace define
