/*
 * Sends messages as HTTP posts and gathers each reply in memory. SendProtoBuf puts a Transfer with
 * its own easy handle into running_; advance, called once a frame, lets libcurl go on without
 * waiting, receive adds to the reply, and finish turns the outcome into a status and posts the
 * answer to the loop. libcurl keeps pointers into the Transfer and to the shared headers, so both
 * must stay until the handle has left the multi handle.
 */
#include "mox/HttpSender.hpp"

#include "engine/Loop.hpp"

#include <curl/curl.h>

#include <map>

namespace engine {

namespace {

struct Transfer
{
    using Handle = std::unique_ptr<CURL, decltype(&curl_easy_cleanup)>;

    Handle handle{curl_easy_init(), curl_easy_cleanup};
    std::string request;
    std::string reply;
    std::size_t mostBytes;
    Native::Answer answer;
};

std::size_t receive(char* data, std::size_t, std::size_t size, void* target)
{
    Transfer& transfer = *static_cast<Transfer*>(target);
    // The reply is never longer than mostBytes, so the subtraction cannot wrap. With a limit of
    // 100 and 90 bytes already here, 10 more are taken and 11 end the transfer.
    if (size > transfer.mostBytes - transfer.reply.size()) return 0; // ends the transfer
    transfer.reply.append(data, size);
    return size;
}

// An error that the server reports is still an answer: 200 and 500 pass as they are, while 302
// becomes noConnection, and so does a transfer that was cut short.
int statusOf(CURL* handle, CURLcode result)
{
    if (result != CURLE_OK) return Native::noConnection;
    long status = 0;
    curl_easy_getinfo(handle, CURLINFO_RESPONSE_CODE, &status);
    // Whoever redirects is not our server: more likely the log-in page of a hotel's network.
    const bool redirect = status >= 300 && status < 400;
    return status < 200 || redirect ? Native::noConnection : static_cast<int>(status);
}

} // namespace

// The exchanges under way.
class HttpSender::Transfers
{
public:
    explicit Transfers(Limits limits) : limits_(limits) {}

    ~Transfers()
    {
        for (const auto& [handle, transfer] : running_)
            curl_multi_remove_handle(multi_.get(), handle);
    }

    void start(const std::string& url, std::string request, Repeat repeat, Answer answer)
    {
        auto transfer = std::make_unique<Transfer>();
        CURL* const handle = transfer->handle.get();
        transfer->request = std::move(request);
        transfer->mostBytes = limits_.bytes;
        transfer->answer = std::move(answer);

        curl_easy_setopt(handle, CURLOPT_URL, url.c_str());
        curl_easy_setopt(handle, CURLOPT_PROTOCOLS_STR, "http,https");
        curl_easy_setopt(handle, CURLOPT_SSL_VERIFYPEER, 1L);
        curl_easy_setopt(handle, CURLOPT_SSL_VERIFYHOST, 2L);
        curl_easy_setopt(handle, CURLOPT_FOLLOWLOCATION, 0L);
        curl_easy_setopt(handle, CURLOPT_NOSIGNAL, 1L);
        // When a connection that was used before breaks, libcurl sends the message once more,
        // although the server may have done what it says. On a new connection it never does.
        curl_easy_setopt(handle, CURLOPT_FRESH_CONNECT, repeat == Repeat::harmful ? 1L : 0L);
        curl_easy_setopt(handle, CURLOPT_CONNECTTIMEOUT_MS, milliseconds(limits_.connectSeconds));
        curl_easy_setopt(handle, CURLOPT_TIMEOUT_MS, milliseconds(limits_.seconds));
        curl_easy_setopt(handle, CURLOPT_HTTPHEADER, headers_.get());
        // libcurl does not copy the message, so it has to read from the Transfer and not from the
        // argument.
        curl_easy_setopt(handle, CURLOPT_POSTFIELDS, transfer->request.data());
        // Needed because the message may contain zero bytes, at the first of which libcurl would
        // otherwise stop.
        curl_easy_setopt(handle, CURLOPT_POSTFIELDSIZE_LARGE,
                         static_cast<curl_off_t>(transfer->request.size()));
        curl_easy_setopt(handle, CURLOPT_WRITEFUNCTION, receive);
        curl_easy_setopt(handle, CURLOPT_WRITEDATA, transfer.get());

        curl_multi_add_handle(multi_.get(), handle);
        running_[handle] = std::move(transfer);
    }

    void advance()
    {
        if (running_.empty()) return;
        int left = 0;
        curl_multi_perform(multi_.get(), &left);
        while (const CURLMsg* const message = curl_multi_info_read(multi_.get(), &left)) {
            if (message->msg == CURLMSG_DONE) finish(message->easy_handle, message->data.result);
        }
    }

private:
    // 8 seconds become 8000. Less than 0.001 becomes 0, and with 0 libcurl sets no limit to the
    // whole exchange.
    static long milliseconds(double seconds) { return static_cast<long>(seconds * 1000); }

    static curl_slist* headers()
    {
        curl_slist* list = curl_slist_append(nullptr, "Content-Type: application/x-protobuf");
        // Without it every longer message would first wait for the server's permission.
        return curl_slist_append(list, "Expect:");
    }

    void finish(CURL* handle, CURLcode result)
    {
        const int status = statusOf(handle, result);
        curl_multi_remove_handle(multi_.get(), handle);
        // Shared, because a function that held a unique_ptr could not be copied. The easy handle
        // is cleaned up with the last copy, when it has long left the multi handle.
        const std::shared_ptr<Transfer> done = std::move(running_.extract(handle).mapped());
        loop().post([done, status] {
            done->answer(status, status == noConnection ? std::string() : std::move(done->reply));
        });
    }

    const Limits limits_;
    // Members are destroyed from the last to the first: the transfers, then the multi handle, and
    // then the headers that they used.
    const std::unique_ptr<curl_slist, decltype(&curl_slist_free_all)> headers_{headers(),
                                                                               curl_slist_free_all};
    const std::unique_ptr<CURLM, decltype(&curl_multi_cleanup)> multi_{curl_multi_init(),
                                                                       curl_multi_cleanup};
    std::map<CURL*, std::unique_ptr<Transfer>> running_;
};

HttpSender::HttpSender(Limits limits) : transfers_(std::make_shared<Transfers>(limits))
{
    // A weak pointer, so that this callback does not keep the transfers alive when the sender is
    // gone.
    loop().eachFrame([transfers = std::weak_ptr(transfers_)] {
        if (const auto mine = transfers.lock()) mine->advance();
    });
}

HttpSender::~HttpSender() = default;

void HttpSender::SendProtoBuf(const std::string& url, std::string request, Repeat repeat,
                              Answer answer)
{
    transfers_->start(url, std::move(request), repeat, std::move(answer));
}

} // namespace engine
