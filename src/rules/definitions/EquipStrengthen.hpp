#pragma once

#include "rules/definitions/Table.hpp"

#include <string>
#include <vector>

namespace define {

struct ItemCost
{
    int item_id = 0;
    int num = 0;

    static void columns(auto& row, auto&& column)
    {
        column("item_id", row.item_id);
        column("num", row.num);
    }
};

// A piece of equipment at a level: what it adds to its wearer, and what the next level takes.
struct EquipStrengthen
{
    Table<double> attributes; // by the names of the wearer's: "base_hp", "base_pa", ...
    int coin_cost = 0;
    std::vector<ItemCost> item_cost;
    double success_rate = 0; // percent
    int sell_price = 0;

    static std::string key(int equip_id, int level)
    {
        return std::to_string(equip_id) + "|" + std::to_string(level);
    }

    static void columns(auto& row, auto&& column)
    {
        column("attributes", row.attributes);
        column("coin_cost", row.coin_cost, 0);
        column("item_cost", row.item_cost);
        column("success_rate", row.success_rate, 0);
        column("sell_price", row.sell_price, 0);
    }
};

} // namespace define
