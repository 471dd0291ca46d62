/*
 * Keeps the clock time of the end, so each reading is that moment less now; 0 stands for no end.
 */
#include "game/common/TimeLeft.hpp"

#include "engine/Loop.hpp"

#include <algorithm>
#include <cmath>

TimeLeft::TimeLeft(int seconds) : end_(seconds > 0 ? engine::loop().clock().now() + seconds : 0) {}

TimeLeft::operator int() const
{
    if (end_ == 0) return 0;
    // Rounded up, so 0.2 seconds left still read as 1.
    return static_cast<int>(std::ceil(std::max(end_ - engine::loop().clock().now(), 0.)));
}
