#pragma once

#include <algorithm>
#include <cmath>

// The growth curves behind every price, reward and piece of equipment. Content names a level or a
// quality; what that is worth is said here and nowhere else.
namespace balance {
constexpr int maxLevel = 50;

// Numbers that players read end in zeros: two digits count, the rest is rounded.
inline int round(double value)
{
    const double step =
        std::pow(10, std::max(0.0, std::floor(std::log10(std::max(value, 1.0))) - 1));
    return static_cast<int>(std::lround(value / step) * step);
}

// What one won stage brings at a level, in coins. About 360 at the start, 20,000 at the end.
inline int coinsPerFight(int level)
{
    return round(150 * std::pow(level + 1, 1.25));
}

// Fights that a player needs from a level to the next.
inline double fightsPerLevel(int level)
{
    return 1.2 + level * (0.3 + 0.012 * level);
}

// The least experience that a won stage brings. After three of them a newcomer has level 5, and
// with it the second skill.
constexpr int leastExperience = 400;

// Energy that a stage costs: a few points more in every chapter.
inline int energyPerFight(int level)
{
    return 5 + level / 10;
}

// The share of its slot's full worth that a piece has when new, by quality 1 to 5, and fully
// strengthened.
inline double equipmentWorth(int quality, int strengthened)
{
    static constexpr double share[] = {0.3, 0.42, 0.57, 0.76, 1};
    const double grown = static_cast<double>(strengthened) / maxLevel;
    return share[quality - 1] * (0.15 + 0.85 * std::pow(grown, 1.3));
}

inline int strengthenCoins(int quality, int strengthened)
{
    return round(coinsPerFight(strengthened) * (0.3 + 0.2 * quality));
}

// How far the smith can take a piece.
inline int highestStrength(int quality)
{
    return std::min(20 * quality, maxLevel);
}

// Plain pieces take no stones and never fail.
inline int strengthenStones(int quality, int strengthened)
{
    return quality == 1 ? 0 : 1 + strengthened * quality / 12;
}

// The first steps never fail; the last ones succeed two times in five.
inline int strengthenChance(int quality, int strengthened)
{
    return quality == 1 ? 100 : std::clamp(100 - (strengthened - 8) * 3 / 2, 40, 100);
}

inline int equipmentSellPrice(int quality, int strengthened)
{
    return round(100 * quality * quality +
                 strengthenCoins(quality, strengthened) * strengthened * 0.3);
}

// The player level from which a piece may be worn, and its price in the shop.
inline int equipmentLevel(int quality)
{
    return quality == 1 ? 1 : (quality - 1) * 10 - 2;
}
inline int equipmentCash(int quality)
{
    return 60 * quality * quality;
}

// A diamond buys this many coins' worth of goods.
constexpr int coinsPerDiamond = 100;
} // namespace balance
