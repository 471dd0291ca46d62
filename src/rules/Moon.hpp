#pragma once

// The numbers of the endless night that client and server share.
namespace moon {

inline constexpr int section = 60106; // where its fights take place
inline constexpr int nightCash = 20;  // for one more night

// For the next revival in a night, the first being number 1. Each costs five times as much as the
// one before.
constexpr int revivalCash(int number)
{
    return number > 0 ? 5 * revivalCash(number - 1) : 1;
}

} // namespace moon
