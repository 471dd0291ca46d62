#pragma once

#include "rules/definitions/Values.hpp"

#include <optional>
#include <string>
#include <vector>

namespace define {

// What one piece of an item gives when it is used.
struct UseSetting
{
    int effect_type = 0; // pb::DefineRewardItem::Type
    int effect_id = 0;
    int effect_value = 0;

    static void columns(auto& row, auto&& column)
    {
        column("effect_type", row.effect_type, 0);
        column("effect_id", row.effect_id, 0);
        column("effect_value", row.effect_value, 0);
    }
};

// What a hero's soul makes.
struct ComposeSetting
{
    int product_id = 0; // the hero
    int soul_num = 0;   // souls needed
    int cost_num = 0;   // coins needed

    static void columns(auto& row, auto&& column)
    {
        column("product_id", row.product_id);
        column("soul_num", row.soul_num, 0);
        column("cost_num", row.cost_num, 0);
    }
};

// Whatever lies in the bag in stacks.
struct Item
{
    int item_id = 0;
    int type = 0; // pb::DefineItemPB::TYPE
    std::string name;
    std::string icon;
    std::string description;
    int can_sell = 0;
    int sell_coin = 0;
    int buy_cash = 0;
    std::vector<UseSetting> use_setting;
    std::vector<Reward> prizes; // of a treasure box, which holds one of them
    std::optional<ComposeSetting> compose_setting;
    int system_broadcast = 0; // 2 tells everybody who has won or used it

    static void columns(auto& row, auto&& column)
    {
        column("item_id", row.item_id);
        column("type", row.type);
        column("name", row.name);
        column("icon", row.icon);
        column("description", row.description);
        column("can_sell", row.can_sell, 0);
        column("sell_coin", row.sell_coin, 0);
        column("buy_cash", row.buy_cash, 0);
        column("use_setting", row.use_setting);
        column("prizes", row.prizes);
        column("compose_setting", row.compose_setting);
        column("system_broadcast", row.system_broadcast, 0);
    }
};

} // namespace define
