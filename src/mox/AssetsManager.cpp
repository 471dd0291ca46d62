/*
 * Goes through an update step by step: fetch the version file, compare it with the version in the
 * settings, fetch the archive, unpack it in slices, and tell the listener. Each step hands the
 * next one to the downloads or the loop as a callback made by then, so nothing here waits for the
 * network. The steps share version_, unpacker_ and two partial files in the target folder, so one
 * update must end before the next begins.
 */
#include "mox/AssetsManager.hpp"

#include "engine/Loop.hpp"

#include <fmt/format.h>

#include <fstream>

namespace engine {

// What unpacking may take of a frame, in seconds.
static constexpr double shareOfFrame = 0.008;

AssetsManager::AssetsManager(Downloads& downloads, Settings& settings, std::string archiveUrl,
                             std::string versionUrl, std::filesystem::path folder,
                             Listener listener)
    : downloads_(downloads),
      settings_(settings),
      archiveUrl_(std::move(archiveUrl)),
      versionUrl_(std::move(versionUrl)),
      folder_(std::move(folder)),
      listener_(std::move(listener))
{}

AssetsManager::~AssetsManager() = default;

// The callback holds a weak pointer to life_, so it does nothing once the manager has been
// destroyed, although the download itself may go on.
template <class... Arguments>
Then<Arguments...> AssetsManager::then(void (AssetsManager::*next)(Arguments...))
{
    return {forever, [this, next, life = std::weak_ptr(life_)](Arguments... arguments) {
                if (!life.expired()) (this->*next)(arguments...);
            }};
}

static std::string versionKey(const std::string& archiveUrl)
{
    return "archive version of " + archiveUrl;
}

void AssetsManager::forget(Settings& settings, const std::string& beginning)
{
    while (true) {
        const std::string key = settings.keyWith(versionKey(beginning));
        if (key.empty()) return;
        settings.remove(key);
    }
}

void AssetsManager::update()
{
    // Tries whether the folder can be written to before anything is fetched. The temporary stream
    // is closed again before the download opens the same file.
    if (!std::ofstream(folder_ / "version.part")) return report(Problem::createFile);
    downloads_.fetch(versionUrl_, folder_ / "version.part", {},
                     then(&AssetsManager::compareVersion));
}

void AssetsManager::compareVersion(bool fetched)
{
    if (!fetched) return report(Problem::network);
    constexpr std::size_t longest = 64; // more is some page in its place
    version_ = readFile(folder_ / "version.part").value_or("").substr(0, longest);
    std::error_code error;
    std::filesystem::remove(folder_ / "version.part", error);
    // Any difference counts as new, even a lower number. An empty version proves nothing, so then
    // the archive is fetched.
    if (!version_.empty() && settings_.text(versionKey(archiveUrl_)) == version_)
        return report(Problem::noNewVersion);
    fetchArchive();
}

void AssetsManager::fetchArchive()
{
    const std::function<void(double)> progress = [this,
                                                  life = std::weak_ptr(life_)](double percent) {
        if (!life.expired() && listener_.progress) listener_.progress(percent);
    };
    downloads_.fetch(archiveUrl_, folder_ / "archive.part", {forever, progress},
                     then(&AssetsManager::unpack));
}

void AssetsManager::unpack(bool fetched)
{
    if (!fetched) return report(Problem::network);
    unpacker_.emplace(folder_ / "archive.part", folder_);
    unpackSome();
}

void AssetsManager::unpackSome()
{
    // At 8 milliseconds a call, 100 milliseconds of work are spread over about 13 calls.
    const auto state = unpacker_->work(shareOfFrame);
    if (state == Unpacker::State::going) {
        loop().post([next = then(&AssetsManager::unpackSome)] { next(); });
        return;
    }
    if (state == Unpacker::State::failed) fmt::print("{}: {}\n", archiveUrl_, unpacker_->problem());
    unpacker_.reset();
    std::error_code error;
    std::filesystem::remove(folder_ / "archive.part", error);
    if (state == Unpacker::State::failed) return report(Problem::uncompress);
    // Remembered last: whoever waits must have noted the success by then.
    loop().post([success = listener_.success, &settings = settings_, key = versionKey(archiveUrl_),
                 version = version_] {
        // This call may destroy the manager, so the function holds copies of all but the settings,
        // which must outlive it.
        success();
        settings.set(key, version);
    });
}

// What is told may be the end of this object, so it is told from outside of it.
void AssetsManager::report(Problem problem)
{
    loop().post([error = listener_.error, problem] { error(problem); });
}

} // namespace engine
