#include "rules/Errors.hpp"
#include "server/Host.hpp"
#include "server/Server.hpp"

#include <fmt/format.h>

#include <charconv>
#include <csignal>
#include <cstdlib>
#include <ctime>
#include <malloc.h>
#include <optional>
#include <random>
#include <string_view>
#include <sys/stat.h>

// From 1 to 65535, or 0 for any that is free.
static std::optional<int> portIn(std::string_view text)
{
    int port = 0;
    const char* const end = text.data() + text.size();
    const bool isNumber = std::from_chars(text.data(), end, port).ptr == end;
    return isNumber && port >= 0 && port <= 65535 ? std::optional(port) : std::nullopt;
}

// gameserver PORT FOLDER [closed]: serves the game on the loopback until it is told to end, and
// keeps the players in the folder. Archives for clients to update from lie in its folder "updates".
// A closed server is in maintenance and lets nobody in.
int main(int count, char** arguments)
try {
    const bool closed = count == 4 && arguments[3] == std::string_view("closed");
    if (count != 3 && !closed) {
        fmt::print(stderr, "usage: gameserver PORT FOLDER [closed]\n");
        return 2;
    }
    const auto port = portIn(arguments[1]);
    if (!port) {
        fmt::print(stderr, "gameserver: {} is no port: take a number up to 65535\n", arguments[1]);
        return 2;
    }
    umask(077); // the players' records are nobody else's business
    // Each log-in takes 16 MB for a moment. Without this the threads keep them for the next one.
    mallopt(M_MMAP_THRESHOLD, 1 << 20);

    sigset_t ends;
    sigemptyset(&ends);
    sigaddset(&ends, SIGTERM);
    sigaddset(&ends, SIGINT);
    // The terminal has gone. Who started the server with nohup wants it to stay.
    if (struct sigaction hangUp;
        sigaction(SIGHUP, nullptr, &hangUp) == 0 && hangUp.sa_handler != SIG_IGN)
        sigaddset(&ends, SIGHUP);
    pthread_sigmask(SIG_BLOCK, &ends, nullptr); // for the threads of the host as well

    const auto resources =
        std::filesystem::read_symlink("/proc/self/exe").parent_path() / "resource";
    server::Server server({.rules = server::readRules(resources),
                           .clock = [] { return std::time(nullptr); },
                           .folder = arguments[2]});
    server.random.seed(std::random_device{}()); // a server of tests has the same luck each time
    if (closed) server.trouble.error = error::underMaintenance;
    const server::Host host(server, *port);
    fmt::print("gameserver: http://127.0.0.1:{}\n", host.port());
    std::fflush(stdout);

    constexpr timespec second{.tv_sec = 1, .tv_nsec = 0};
    while (sigtimedwait(&ends, nullptr, &second) < 0) server.keepHouse();
} catch (const std::exception& failure) {
    fmt::print(stderr, "gameserver: {}\n", failure.what());
    return 1;
}
