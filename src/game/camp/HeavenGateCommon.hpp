#pragma once

#include "rules/Camp.hpp"

// What all that belongs to the battle of the camps knows.
namespace HeavenGateCommon {

inline constexpr int section_id = camp::section; // where they meet

enum camp_type
{
    HORDE = 1,
    ALLIANCE = 2
};
inline const char* campName(int camp)
{
    return camp == HORDE ? "部落" : "联盟";
}

} // namespace HeavenGateCommon
