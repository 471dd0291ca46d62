#include "server/Host.hpp"

#include "server/Server.hpp"
#include "server/Updates.hpp"

#include <fmt/format.h>
#include <httplib.h>

#include <chrono>

namespace server {

namespace {

constexpr std::size_t largestRequest = 1 << 20;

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

} // namespace

Host::Host(Server& server, int port) : http_(std::make_unique<httplib::Server>())
{
    http_->set_payload_max_length(largestRequest);
    http_->set_keep_alive_timeout(1); // or a client that stays connected holds up the end
    http_->Post(".*",
                [&](const auto& request, auto& response) { answer(server, request, response); });

    const auto updates = server.updates();
    for (const char* device : {"/hotupdate/device_pc", "/hotupdate/device_mobile"}) {
        http_->Get(std::string(device) + "/version.html", [updates](const auto&, auto& response) {
            const auto all = updatesSince(0, updates);
            response.set_content(std::to_string(all.empty() ? 0 : all.back()), "text/plain");
        });
        if (!updates.empty()) http_->set_mount_point(device, updates);
    }

    port_ = port ? port : http_->bind_to_any_port("127.0.0.1");
    if (port_ < 0 || (port && !http_->bind_to_port("127.0.0.1", port)))
        throw std::runtime_error(fmt::format("port {} is taken", port));
    thread_ = std::thread([this] { http_->listen_after_bind(); });
    while (!http_->is_running()) std::this_thread::sleep_for(std::chrono::milliseconds(1));
}

Host::~Host()
{
    http_->stop();
    thread_.join();
}

} // namespace server
