/*
 * Holds a rune's name and icon and hands both to a column visitor.
 */
#pragma once

#include <string>

namespace define {

struct Rune
{
    std::string name;
    std::string icon;

    static void columns(auto& row, auto&& column)
    {
        column("name", row.name);
        column("icon", row.icon);
    }
};

} // namespace define
