#pragma once

#include "mox/Native.hpp"

#include <memory>

namespace engine {

// Reaches a server over HTTP, from within the frame loop. It trusts nobody: certificates are
// checked, redirects are not followed, and neither a slow nor an endless answer holds the game up.
// Whatever keeps a whole answer from arriving counts as no connection.
class HttpSender : public Native
{
public:
    struct Limits
    {
        double connectSeconds = 8;
        double seconds = 20; // for the whole exchange
        std::size_t bytes = 16 << 20;
    };

    HttpSender() : HttpSender(Limits()) {}
    explicit HttpSender(Limits limits);
    ~HttpSender() override;

    void SendProtoBuf(const std::string& url, std::string request, Repeat repeat,
                      Answer answer) override;

private:
    class Transfers;
    std::shared_ptr<Transfers> transfers_;
};

} // namespace engine
