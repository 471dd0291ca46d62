/*
 * Posts each request to the loop, where the server function answers it, and passes the reply on at
 * once or by a timer.
 */
#include "rehearsal/LocalSender.hpp"

#include "engine/Loop.hpp"

namespace engine {

static std::string pathOf(const std::string& url)
{
    const std::size_t scheme = url.find("://");
    const std::size_t path = url.find('/', scheme == std::string::npos ? 0 : scheme + 3);
    return path == std::string::npos ? "/" : url.substr(path);
}

void LocalSender::SendProtoBuf(const std::string& url, std::string request, Repeat, Answer answer)
{
    // The task holds its own copies and needs nothing of the sender later.
    loop().post([server = server_, path = pathOf(url), request = std::move(request), answer] {
        Reply reply = server(path, request);
        if (reply.delay <= 0) {
            answer(reply.status, std::move(reply.body));
            return;
        }
        const auto arrive = [reply, answer] { answer(reply.status, reply.body); };
        loop().timers.start(nullptr, reply.delay, Tick(arrive), 1);
    });
}

} // namespace engine
