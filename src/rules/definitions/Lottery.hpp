#pragma once

namespace define {

// Something that the draw can give.
struct Lottery
{
    int reward_id = 0;

    static void columns(auto& row, auto&& column) { column("reward_id", row.reward_id); }
};

} // namespace define
