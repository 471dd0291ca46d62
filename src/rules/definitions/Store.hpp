#pragma once

#include "rules/definitions/Date.hpp"

#include <optional>
#include <string>

namespace define {

// Something on the shop's shelves.
struct Store
{
    int id = 0; // of the item or the piece of equipment
    std::string name;
    std::string icon;
    std::string description;
    int big_type = 0;     // the shelf: 1 equipment, 2 skill books, 3 items, 4 gifts for VIPs
    int restrict_way = 0; // who may buy it: 0 everybody, 1 from a level on, 2 from a VIP level on
    int require_num = 0;  // that level
    int buy_max_num = 0;
    int coin = 0;
    int cash = 0;
    int coin_discount_price = 0;
    int cash_discount_price = 0;
    std::optional<Date> discount_start_time; // both included
    std::optional<Date> discount_end_time;
    double rmb = 0;

    static void columns(auto& row, auto&& column)
    {
        column("id", row.id);
        column("name", row.name);
        column("icon", row.icon);
        column("description", row.description);
        column("big_type", row.big_type);
        column("restrict_way", row.restrict_way, 0);
        column("require_num", row.require_num, 0);
        column("buy_max_num", row.buy_max_num, 0);
        column("coin", row.coin, 0);
        column("cash", row.cash, 0);
        column("coin_discount_price", row.coin_discount_price, 0);
        column("cash_discount_price", row.cash_discount_price, 0);
        column("discount_start_time", row.discount_start_time);
        column("discount_end_time", row.discount_end_time);
        column("rmb", row.rmb, 0);
    }
};

} // namespace define
