#pragma once

#include "server/Server.hpp"

namespace server {

inline constexpr int playersOfTheHouse = 100;

// Where no player stands on the ladder, one of the house does. The higher the place, the stronger
// he is, and always in the same way.
Player oneOfTheHouse(const Definitions& rules, int rank);

} // namespace server
