#pragma once

#include "mox/Native.hpp"

#include <functional>

namespace engine {

// Reaches a server that lives in the same process and on the same clock, so that tests play the
// whole game without a network.
class LocalSender : public Native
{
public:
    struct Reply
    {
        int status = 200;
        std::string body{};
        double delay = 0; // seconds until it arrives
    };
    // Asked with the path below the server's address, as in "/player/playerInfo.php".
    using Server = std::function<Reply(const std::string& path, const std::string& request)>;

    explicit LocalSender(Server server) : server_(std::move(server)) {}

    void SendProtoBuf(const std::string& url, std::string request, Repeat repeat,
                      Answer answer) override;

private:
    Server server_;
};

} // namespace engine
