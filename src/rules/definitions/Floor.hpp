#pragma once

#include <string>

namespace define {

// A floor of a hell city.
struct Floor
{
    int floor_id = 0;
    int city_id = 0;
    int priority = 0; // the number that players see
    std::string name;
    std::string img;
    int lvRequire = 0;
    int unlockStar = 0;
    std::string remark;
    std::string displayReward; // "type|id|num", joined by "&"

    static void columns(auto& row, auto&& column)
    {
        column("floor_id", row.floor_id);
        column("city_id", row.city_id);
        column("priority", row.priority);
        column("name", row.name);
        column("img", row.img);
        column("lvRequire", row.lvRequire, 0);
        column("unlockStar", row.unlockStar, 0);
        column("remark", row.remark);
        column("displayReward", row.displayReward);
    }
};

} // namespace define
