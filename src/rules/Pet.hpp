#pragma once

#include <array>

// The numbers of the pets that client and server share.
namespace pet {

inline constexpr int first = 9001; // by card type
inline constexpr int all = 9;
inline constexpr std::array elements{130001, 130002, 130003, 130004,
                                     130005}; // items that call them
inline constexpr std::array foods{140001, 140002, 140003};
inline constexpr int elementsToCall = 88;

inline constexpr int leastMoodToFight = 20;
inline constexpr int restedMood = 100; // where recovery ends
inline constexpr int highestMood = 200;

} // namespace pet
