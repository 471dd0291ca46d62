#pragma once

#include "server/Server.hpp"

namespace server {

// Who of the house stands at a place of the ladder where no player does. The higher, the stronger.
Player houseAt(const Definitions& rules, int rank);

} // namespace server
