/*
 * Describes one row of the city table and lists its columns, so that the generic reader, updater
 * and writer all walk the same list.
 */
#pragma once

#include <string>

namespace define {

// A city of the hell dungeon.
struct City
{
    int city_id = 0;
    int type = 0;
    int chapter_id = 0;
    int priority = 0;
    std::string name;
    std::string img;
    int lvRequire = 0;
    int unlockStar = 0;
    int energyRequire = 0;
    std::string remark;
    std::string displayReward; // "type|id|num", joined by "&"

    static void columns(auto& row, auto&& column)
    {
        column("city_id", row.city_id);
        column("type", row.type);
        column("chapter_id", row.chapter_id);
        column("priority", row.priority);
        column("name", row.name);
        column("img", row.img);
        // A row that leaves these three out, or leaves them empty, gets 0. The numbers above have
        // no such fallback, and reading throws without them.
        column("lvRequire", row.lvRequire, 0);
        column("unlockStar", row.unlockStar, 0);
        column("energyRequire", row.energyRequire, 0);
        column("remark", row.remark);
        column("displayReward", row.displayReward);
    }
};

} // namespace define
