#pragma once

#include <string>

namespace define {

// A piece of equipment.
struct Equip
{
    int equip_id = 0;
    std::string name;
    std::string icon;
    std::string description;
    int quality = 0;    // 1 to 5
    int type = 0;       // where it is worn
    int role_type = 0;  // who can wear it; 0 for everybody
    int card_level = 0; // from which level on
    int is_sellable = 0;
    int system_broadcast = 0; // 2 tells everybody who has won or strengthened it

    static void columns(auto& row, auto&& column)
    {
        column("equip_id", row.equip_id);
        column("name", row.name);
        column("icon", row.icon);
        column("description", row.description);
        column("quality", row.quality);
        column("type", row.type);
        column("role_type", row.role_type, 0);
        column("card_level", row.card_level, 0);
        column("is_sellable", row.is_sellable, 0);
        column("system_broadcast", row.system_broadcast, 0);
    }
};

} // namespace define
