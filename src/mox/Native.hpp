#pragma once

#include "engine/Then.hpp"

#include <string>

namespace engine {

// The road to the game server: one message there, one answer back. HttpSender reaches a server on
// the network, LocalSender one in the same process.
class Native
{
public:
    static constexpr int noConnection = -1;

    // Told the HTTP status and what the server wrote. The status is `noConnection`, or 200 and
    // above.
    using Answer = Then<int, std::string>;

    virtual ~Native() = default;

    // Whether the message does no harm if it should reach the server twice.
    enum class Repeat
    {
        harmful,
        harmless
    };

    // Every message is answered exactly once, in a later frame.
    virtual void SendProtoBuf(const std::string& url, std::string request, Repeat repeat,
                              Answer answer) = 0;
};

} // namespace engine
