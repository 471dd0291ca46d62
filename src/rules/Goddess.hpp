#pragma once

#include <array>

// The numbers of the goddesses that client and server share.
namespace goddess {

inline constexpr std::array slotOpens{1, 4, 7, 10, 13, 15}; // for a rune, by the goddess's level
inline constexpr int highestRune = 5;                       // in stars, and in levels
inline constexpr int mostLove = 100;

} // namespace goddess
