#pragma once

#include <string>
#include <vector>

namespace define {

// A line for the marquee, with a "|" wherever a name or number goes in.
struct BroadCast
{
    std::string content;
    std::vector<int> parameter; // levels, stars, wins in a row, ... at which it is raised
    int priority = 0;           // the smallest shows first
    int type = 0;               // 1 from the game, else about a player

    static void columns(auto& row, auto&& column)
    {
        column("content", row.content);
        column("parameter", row.parameter);
        column("priority", row.priority);
        column("type", row.type);
    }
};

} // namespace define
