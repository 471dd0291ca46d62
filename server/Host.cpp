#include "server/Host.hpp"

#include "server/Server.hpp"
#include "server/Updates.hpp"

#include <fmt/format.h>
#include <httplib.h>

#include <atomic>
#include <chrono>
#include <fstream>
#include <poll.h>

namespace server {

namespace {

constexpr std::size_t largestRequest = 1 << 20;
constexpr std::size_t largestHead = 16 << 10; // what stands before its content
constexpr std::size_t mostConnections = 250;  // at once; the others wait

// A connection brings one request. It has to be whole after some seconds, and what is too long is
// not even read, so that nobody keeps the others waiting.
class Connection : public httplib::Stream
{
public:
    Connection(int socket, const std::atomic<bool>& open) : socket_(socket), open_(open) {}

    bool is_readable() const override { return next_ < end_ || waitFor(POLLIN, requestEnds_); }
    bool is_writable() const override { return waitFor(POLLOUT, replyEnds_); }

    ssize_t read(char* target, std::size_t size) override
    {
        // The library takes letter by letter what stands before the content, and keeps all of it.
        if (size == 1 && ++letters_ > largestHead) return -1;
        if (next_ == end_ && !fill()) return -1;
        const std::size_t count = std::min(size, end_ - next_);
        std::copy_n(buffer_ + next_, count, target);
        next_ += count;
        return static_cast<ssize_t>(count);
    }

    ssize_t write(const char* data, std::size_t size) override
    {
        return is_writable() ? ::send(socket_, data, size, MSG_NOSIGNAL | MSG_DONTWAIT) : -1;
    }

    // Everybody comes from this computer.
    void get_remote_ip_and_port(std::string&, int&) const override {}
    void get_local_ip_and_port(std::string&, int&) const override {}
    socket_t socket() const override { return socket_; }

private:
    using Clock = std::chrono::steady_clock;

    bool fill()
    {
        if (read_ > largestRequest + largestHead || !is_readable()) return false;
        const ssize_t count = ::recv(socket_, buffer_, sizeof buffer_, 0);
        if (count <= 0) return false;
        next_ = 0;
        end_ = static_cast<std::size_t>(count);
        read_ += end_;
        return true;
    }

    // Looks up now and then, for the end of the server.
    bool waitFor(short event, Clock::time_point until) const
    {
        constexpr int milliseconds = 50;
        pollfd ready{socket_, event, 0};
        do
            if (const int count = ::poll(&ready, 1, milliseconds)) return count > 0;
        while (open_ && Clock::now() < until);
        return false;
    }

    const int socket_;
    const std::atomic<bool>& open_;
    const Clock::time_point requestEnds_ = Clock::now() + std::chrono::seconds(10);
    const Clock::time_point replyEnds_ = Clock::now() + std::chrono::minutes(2); // with an update
    char buffer_[4096];
    std::size_t next_ = 0, end_ = 0; // what of the buffer wasn't looked at yet
    std::size_t read_ = 0;
    std::size_t letters_ = 0;
};

void answer(Server& server, const httplib::Request& request, httplib::Response& response)
{
    const auto reply = server.handle(request.path, request.body);
    std::this_thread::sleep_for(std::chrono::duration<double>(reply.delay));
    constexpr auto type = "application/octet-stream";
    // A connection can't be refused any more by now, but it can break off before anything arrives.
    if (reply.status < 0) {
        response.set_content_provider(1, type, [](auto, auto, auto&) { return false; });
        return;
    }
    response.status = reply.status;
    response.set_content(reply.body, type);
}

// Piece by piece: a whole classroom may want it at once.
void sendFile(const std::filesystem::path& path, httplib::Response& response)
{
    const auto file = std::make_shared<std::ifstream>(path, std::ios::binary);
    if (!*file) {
        response.status = 404;
        return;
    }
    response.set_content_provider(
        std::filesystem::file_size(path), "application/zip",
        [file](std::size_t from, std::size_t size, httplib::DataSink& sink) {
            char piece[1 << 16];
            file->seekg(static_cast<std::streamoff>(from));
            file->read(piece, static_cast<std::streamsize>(std::min(size, sizeof piece)));
            const auto count = static_cast<std::size_t>(file->gcount());
            return count > 0 && sink.write(piece, count);
        });
}

// Only browsers name an origin, for the pages of others that would play in a player's name. And the
// client packs nothing, while a small packed message can become a huge one, as can a list of parts
// of an update.
httplib::Server::HandlerResponse refuseStrangers(const httplib::Request& request,
                                                 httplib::Response& response)
{
    using enum httplib::Server::HandlerResponse;
    if (request.has_header("Origin"))
        response.status = 403;
    else if (request.has_header("Content-Encoding"))
        response.status = 415;
    else if (request.ranges.size() > 1)
        response.status = 416;
    else
        return Unhandled;
    return Handled;
}

} // namespace

class Host::Door : public httplib::Server
{
public:
    // Takes a port, or any that is free for 0. None is shared with another program, another game
    // server included: then the result is negative.
    int take(int port)
    {
        set_socket_options([](int socket) {
            const int yes = 1; // else a server that starts again would have to wait for a minute
            ::setsockopt(socket, SOL_SOCKET, SO_REUSEADDR, &yes, sizeof yes);
        });
        constexpr auto here = "127.0.0.1";
        if (port == 0)
            port = bind_to_any_port(here);
        else if (!bind_to_port(here, port))
            return -1;
        ::listen(svr_sock_, SOMAXCONN); // the library lets five wait
        return port;
    }

    void close()
    {
        open_ = false;
        stop();
    }

private:
    bool process_and_close_socket(socket_t socket) override
    {
        Connection connection(socket, open_);
        bool closed = false;
        const bool done = process_request(connection, true, closed, nullptr);
        ::shutdown(socket, SHUT_RDWR);
        ::close(socket);
        return done;
    }

    std::atomic<bool> open_ = true;
};

Host::Host(Server& server, int port) : http_(std::make_unique<Door>())
{
    http_->new_task_queue = [] { return new httplib::ThreadPool(mostConnections); };
    http_->set_tcp_nodelay(true);
    http_->set_payload_max_length(largestRequest);
    http_->set_pre_routing_handler(refuseStrangers);
    http_->Post(".*",
                [&](const auto& request, auto& response) { answer(server, request, response); });

    const auto updates = server.updates();
    for (const char* device : {"/hotupdate/device_pc", "/hotupdate/device_mobile"}) {
        http_->Get(std::string(device) + "/version.html", [updates](const auto&, auto& response) {
            const auto all = updatesSince(0, updates);
            response.set_content(std::to_string(all.empty() ? 0 : all.back()), "text/plain");
        });
        if (!updates.empty())
            http_->Get(device + std::string(R"(/(\d+\.zip))"),
                       [updates](const auto& request, auto& response) {
                           sendFile(updates / request.matches[1].str(), response);
                       });
    }

    port_ = http_->take(port);
    if (port_ < 0) {
        const bool reserved = errno == EACCES; // for the administrator, as those below 1024 are
        throw std::runtime_error(fmt::format("port {} is {}; ./play {} takes another one", port,
                                             reserved ? "reserved" : "taken by another program",
                                             reserved ? 8080 : port % 65535 + 1));
    }
    thread_ = std::thread([this] { http_->listen_after_bind(); });
    while (!http_->is_running()) std::this_thread::sleep_for(std::chrono::milliseconds(1));
}

Host::~Host()
{
    http_->close();
    thread_.join();
}

} // namespace server
