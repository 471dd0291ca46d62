#include "server/Host.hpp"
#include "server/Server.hpp"

#include <fmt/format.h>

#include <charconv>
#include <csignal>
#include <cstdlib>
#include <cstring>
#include <ctime>
#include <string_view>

// gameserver PORT FOLDER [closed]: serves the game on the loopback until it is told to end, and
// keeps the players in the folder. Archives for clients to update from lie in its folder "updates".
// A closed server is in maintenance and lets nobody in.
int main(int count, char** arguments)
try {
    int port = 0;
    const bool closed = count == 4 && arguments[3] == std::string_view("closed");
    if ((count != 3 && !closed) ||
        std::from_chars(arguments[1], arguments[1] + std::strlen(arguments[1]), port).ptr !=
            arguments[1] + std::strlen(arguments[1])) {
        fmt::print(stderr, "usage: gameserver PORT FOLDER [closed]\n");
        return 2;
    }
    if (port < 0 || port > 65535) {
        fmt::print(stderr, "gameserver: there is no port {}: ports end at 65535\n", port);
        return 2;
    }

    sigset_t ends;
    sigemptyset(&ends);
    sigaddset(&ends, SIGTERM);
    sigaddset(&ends, SIGINT);
    pthread_sigmask(SIG_BLOCK, &ends, nullptr); // for the threads of the host as well

    const auto resources =
        std::filesystem::read_symlink("/proc/self/exe").parent_path() / "resource";
    server::Server server({.rules = server::readRules(resources),
                           .clock = [] { return std::time(nullptr); },
                           .folder = arguments[2]});
    constexpr int underMaintenance = 1009;
    if (closed) server.trouble.error = underMaintenance;
    const server::Host host(server, port);
    fmt::print("gameserver: http://127.0.0.1:{}\n", host.port());
    std::fflush(stdout);

    int signal = 0;
    sigwait(&ends, &signal);
} catch (const std::exception& failure) {
    fmt::print(stderr, "gameserver: {}\n", failure.what());
    return 1;
}
