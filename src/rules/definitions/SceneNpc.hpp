#pragma once

#include "rules/definitions/Table.hpp"

#include <string>

namespace define {

struct Point
{
    double x = 0;
    double y = 0;

    static void columns(auto& row, auto&& column)
    {
        column("x", row.x);
        column("y", row.y);
    }
};

// Somebody who stands in a scene and chats.
struct SceneNpc
{
    std::string name;
    std::string model; // of the armature: "hero_012"
    Point pos;
    double scale = 1;
    Table<std::string> dialog; // three lines, by their numbers

    static void columns(auto& row, auto&& column)
    {
        column("name", row.name);
        column("model", row.model);
        column("pos", row.pos);
        column("scale", row.scale, 1);
        column("dialog", row.dialog);
    }
};

} // namespace define
