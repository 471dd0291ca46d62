#pragma once

#include "rules/definitions/Values.hpp"

#include <cstdint>

// All of the game's luck. Seeded anew for each player; simulations choose the seed and get the same
// battle every time.
namespace Random {

void seed(std::uint32_t seed);
double uniform();               // from 0 up to, but never, 1
int between(int low, int high); // both ends included
// A value of a definition: where it is a range, a whole number out of it, drawn anew each time.
double draw(const define::Range& value);

} // namespace Random
