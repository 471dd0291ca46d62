/*
 * Runs the downloads on one libcurl multi handle, which is moved on once a frame without waiting.
 * A fetch opens the target file and adds an easy handle; from then on advance lets libcurl pass
 * the bytes to save, posts the progress, and has finish close the file and post whether it is
 * complete. Callbacks are posted to the loop rather than called from within. Once the owner is
 * gone, the frame callback finds nothing to do.
 */
#include "mox/Downloads.hpp"

#include "engine/Loop.hpp"

#include <curl/curl.h>

#include <cstdio>
#include <map>

namespace engine {

namespace {

constexpr curl_off_t longestFile = curl_off_t{512} << 20;
constexpr long connectSeconds = 10;
// A slow line is fine as long as something still comes.
constexpr long leastBytesPerSecond = 100;
// A transfer is given up after 30 seconds below 100 bytes a second. Its whole time has no limit.
constexpr long patienceSeconds = 30;

struct Download
{
    std::unique_ptr<CURL, decltype(&curl_easy_cleanup)> handle{curl_easy_init(), curl_easy_cleanup};
    std::unique_ptr<std::FILE, decltype(&std::fclose)> out{nullptr, std::fclose};
    std::filesystem::path file;
    Then<double> progress;
    Then<bool> done;
    // Below any percentage, so that even 0 is told once.
    double told = -1;
    curl_off_t received = 0;
};

// Whenever this returns less than size, libcurl ends the transfer with an error. A short fwrite,
// as on a full disk, has the same effect as too long a file.
std::size_t save(char* data, std::size_t, std::size_t size, void* target)
{
    Download& transfer = *static_cast<Download*>(target);
    transfer.received += static_cast<curl_off_t>(size);
    if (transfer.received > longestFile) return 0; // ends the transfer
    return std::fwrite(data, 1, size, transfer.out.get());
}

} // namespace

class HttpDownloads::Transfers
{
public:
    ~Transfers()
    {
        // libcurl wants the easy handles out of the multi handle before either is cleaned up.
        for (const auto& [handle, transfer] : running_)
            curl_multi_remove_handle(multi_.get(), handle);
    }

    void start(const std::string& url, const std::filesystem::path& file, Then<double> progress,
               Then<bool> done)
    {
        auto transfer = std::make_unique<Download>();
        transfer->file = file;
        transfer->out.reset(std::fopen(file.c_str(), "wb"));
        if (!transfer->out) {
            loop().post([done] { done(false); });
            return;
        }
        transfer->progress = std::move(progress);
        transfer->done = std::move(done);
        CURL* const handle = transfer->handle.get();
        curl_easy_setopt(handle, CURLOPT_URL, url.c_str());
        curl_easy_setopt(handle, CURLOPT_PROTOCOLS_STR, "http,https");
        // A redirect then ends with a status such as 302, which CURLOPT_FAILONERROR lets pass;
        // finish refuses it because it is not 200.
        curl_easy_setopt(handle, CURLOPT_FOLLOWLOCATION, 0L);
        curl_easy_setopt(handle, CURLOPT_FAILONERROR, 1L);
        curl_easy_setopt(handle, CURLOPT_NOSIGNAL, 1L);
        curl_easy_setopt(handle, CURLOPT_CONNECTTIMEOUT, connectSeconds);
        curl_easy_setopt(handle, CURLOPT_LOW_SPEED_LIMIT, leastBytesPerSecond);
        curl_easy_setopt(handle, CURLOPT_LOW_SPEED_TIME, patienceSeconds);
        curl_easy_setopt(handle, CURLOPT_WRITEFUNCTION, save);
        curl_easy_setopt(handle, CURLOPT_WRITEDATA, transfer.get());
        curl_multi_add_handle(multi_.get(), handle);
        running_[handle] = std::move(transfer);
    }

    void advance()
    {
        if (running_.empty()) return;
        int left = 0;
        curl_multi_perform(multi_.get(), &left);
        // Comes before finish, which takes transfers out of running_ and posts their end: so the
        // last percentage is posted first.
        for (const auto& [handle, transfer] : running_) tell(*transfer);
        while (const CURLMsg* const message = curl_multi_info_read(multi_.get(), &left))
            if (message->msg == CURLMSG_DONE) finish(message->easy_handle, message->data.result);
    }

private:
    static void tell(Download& transfer)
    {
        curl_off_t whole = 0;
        curl_easy_getinfo(transfer.handle.get(), CURLINFO_CONTENT_LENGTH_DOWNLOAD_T, &whole);
        // The length is -1 when the server does not tell it, and then there is no progress to
        // tell.
        if (whole <= 0) return;
        const double percent =
            100.0 * static_cast<double>(transfer.received) / static_cast<double>(whole);
        if (percent == std::exchange(transfer.told, percent)) return;
        loop().post([progress = transfer.progress, percent] { progress(percent); });
    }

    void finish(CURL* handle, CURLcode result)
    {
        long status = 0;
        curl_easy_getinfo(handle, CURLINFO_RESPONSE_CODE, &status);
        curl_multi_remove_handle(multi_.get(), handle);
        const std::unique_ptr<Download> transfer = std::move(running_.extract(handle).mapped());
        // Closed by hand for the sake of the result: the last buffered bytes are written here, and
        // that can fail. After release the deleter does not close the file a second time.
        const bool written = std::fclose(transfer->out.release()) == 0;
        const bool complete = result == CURLE_OK && status == 200 && written;
        std::error_code error;
        if (!complete) std::filesystem::remove(transfer->file, error);
        loop().post([done = transfer->done, complete] { done(complete); });
    }

    const std::unique_ptr<CURLM, decltype(&curl_multi_cleanup)> multi_{curl_multi_init(),
                                                                       curl_multi_cleanup};
    std::map<CURL*, std::unique_ptr<Download>> running_;
};

HttpDownloads::HttpDownloads() : transfers_(std::make_shared<Transfers>())
{
    loop().eachFrame([transfers = std::weak_ptr(transfers_)] {
        if (const auto mine = transfers.lock()) mine->advance();
    });
}

HttpDownloads::~HttpDownloads() = default;

void HttpDownloads::fetch(const std::string& url, const std::filesystem::path& file,
                          Then<double> progress, Then<bool> done)
{
    transfers_->start(url, file, std::move(progress), std::move(done));
}

} // namespace engine
