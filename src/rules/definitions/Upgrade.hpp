#pragma once

namespace define {

// The experience that takes a hero of this kind past a level.
struct Upgrade
{
    int lead_type = 0;
    int level = 0;
    int exp = 0;

    static void columns(auto& row, auto&& column)
    {
        column("lead_type", row.lead_type);
        column("level", row.level);
        column("exp", row.exp);
    }
};

} // namespace define
