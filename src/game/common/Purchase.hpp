#pragma once

#include <cstdint>
#include <string>

// An order for diamonds, from the moment the server opens it until its receipt is settled.
struct Purchase
{
    std::string sid; // the order
    std::string id;  // the pack
    std::int64_t player = 0;
    int created = 0; // when the player was: another server may have one of this number
};
