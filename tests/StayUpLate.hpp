#pragma once

#include "rehearsal/Client.hpp"

// In the city, with the last minute of a day to go.
inline void stayUpLate(Client& client)
{
    const engine::Date now = client.clock().today();
    constexpr int minute = 60, day = 24 * 60 * minute;
    client.clock().advance(day - minute - (now.hour * 60 + now.minute) * minute - now.second);
    client.pass(1); // so long an absence leads through the city
    client.passUntilScene("MainScene");
    client.pass(1);
}
