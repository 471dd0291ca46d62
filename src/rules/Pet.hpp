#pragma once

#include <array>

// The numbers of the pets that client and server share.
namespace pet {

constexpr int first = 9001; // by card type
constexpr int all = 9;
constexpr std::array elements{130001, 130002, 130003, 130004, 130005}; // items that call them
constexpr std::array foods{140001, 140002, 140003};
constexpr int elementsToCall = 88;

constexpr int leastMoodToFight = 20;
constexpr int restedMood = 100; // where recovery ends
constexpr int highestMood = 200;

} // namespace pet
