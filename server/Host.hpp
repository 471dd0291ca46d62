#pragma once

#include <memory>
#include <thread>

namespace server {

class Server;

// Puts the game server on the loopback, for a client in another process, and serves the archives
// that clients update themselves from. Ends with the object.
class Host
{
public:
    // Port 0 takes any that is free.
    Host(Server& server, int port);
    ~Host();

    int port() const { return port_; }

private:
    class Door;
    std::unique_ptr<Door> http_;
    std::thread thread_;
    int port_;
};

} // namespace server
