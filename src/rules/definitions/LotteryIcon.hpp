#pragma once

#include <optional>
#include <string>

namespace define {

// A prize as the draw shows it off.
struct LotteryIcon
{
    int type = 0; // 1 equipment, 2 item, 3 hero
    std::optional<int> quality;
    std::string icon;
    std::string name;
    std::string description;
    int item_id = 0; // a hero's card
    int star = 0;    // of a hero

    static void columns(auto& row, auto&& column)
    {
        column("type", row.type, 0);
        column("quality", row.quality);
        column("icon", row.icon);
        column("name", row.name);
        column("description", row.description);
        column("item_id", row.item_id, 0);
        column("star", row.star, 0);
    }
};

} // namespace define
