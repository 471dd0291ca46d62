#pragma once

#include <array>

// The activities by number, and when what they give is reached.
namespace activity {

enum Type : int
{
    dailyLogin = 1,
    monthlyLogin = 2,
    vipLogin = 3,
    pool = 5,
    vipPool = 6,
    online = 7,
    level = 8,
    firstRecharge = 9,
    rechargePack = 10,
    recharged = 11,
    spent = 12,
    singleRecharge = 13,
};

inline constexpr std::array loginBoxes{2, 14, 30};           // days of a month
inline constexpr std::array onlineGifts{30, 300, 600, 1800}; // seconds
inline constexpr int levelGifts = 9;
inline constexpr int levelsPerGift = 10;

// What api::ActivityInfo can be asked for.
inline constexpr int untilOnlineGift = 1;

} // namespace activity
