#pragma once

#include "engine/Then.hpp"

#include <string>

namespace engine {

// The device's own shop. It takes the money and answers with a receipt, which the game server
// accepts in exchange for diamonds. A desktop has none.
class Store
{
public:
    virtual ~Store() = default;

    virtual void buy(const std::string& /*goods*/, Then<const std::string&> /*receipt*/) {}
};

} // namespace engine
