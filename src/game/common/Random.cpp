/*
 * Draws every number from one shared generator, so seed() decides all that follows. Until then it
 * runs on a random seed.
 */
#include "game/common/Random.hpp"

#include <random>

namespace Random {

static std::mt19937& generator()
{
    static std::mt19937 generator{std::random_device{}()};
    return generator;
}

void seed(std::uint32_t seed)
{
    generator().seed(seed);
}

double uniform()
{
    return std::uniform_real_distribution<double>(0, 1)(generator());
}

int between(int low, int high)
{
    // The distribution must not get low above high; such a pair gives low.
    return low < high ? std::uniform_int_distribution<int>(low, high)(generator()) : low;
}

double draw(const define::Range& value)
{
    // A fixed value keeps its fraction: 2.5 stays 2.5, while the casts below would cut it to 2.
    if (value.low() == value.high()) return value.low();
    return between(static_cast<int>(value.low()), static_cast<int>(value.high()));
}

} // namespace Random
