#pragma once

#include <optional>

namespace define {

// How an effect of skills behaves. Of one group, only the strongest works.
struct Effect
{
    std::optional<int> group_id;
    std::optional<int> group_priority;
    std::optional<int> take_type; // 1 at once, 2 bit by bit

    static void columns(auto& row, auto&& column)
    {
        column("group_id", row.group_id);
        column("group_priority", row.group_priority);
        column("take_type", row.take_type);
    }
};

} // namespace define
