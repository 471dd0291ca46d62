#pragma once

#include "engine/Then.hpp"
#include "mox/Downloads.hpp"
#include "mox/Unpacker.hpp"

#include <filesystem>
#include <memory>
#include <optional>
#include <string>

namespace engine {

class Settings;

// Brings one archive of the game's resources and unpacks it into a folder. The server's version
// file tells whether there is anything new: an archive is not fetched twice for the same version.
class AssetsManager
{
public:
    enum class Problem
    {
        noNewVersion,
        network,
        createFile,
        uncompress
    };
    struct Listener
    {
        std::function<void(double percent)> progress;
        std::function<void()> success;
        std::function<void(Problem)> error;
    };

    AssetsManager(Downloads& downloads, Settings& settings, std::string archiveUrl,
                  std::string versionUrl, std::filesystem::path folder, Listener listener);
    ~AssetsManager();

    // Starts, or tries again after a problem.
    void update();

    // Fetches an archive again next time, whatever the version file says, or all whose addresses
    // begin like this.
    static void forget(Settings& settings, const std::string& beginning);

private:
    void compareVersion(bool fetched);
    void fetchArchive();
    void unpack(bool fetched);
    void unpackSome();
    void report(Problem problem);
    template <class... Arguments>
    Then<Arguments...> then(void (AssetsManager::*next)(Arguments...));

    Downloads& downloads_;
    Settings& settings_;
    std::string archiveUrl_;
    std::string versionUrl_;
    std::filesystem::path folder_;
    Listener listener_;
    std::string version_;
    std::optional<Unpacker> unpacker_;
    std::shared_ptr<int> life_ = std::make_shared<int>(); // gone with this object
};

} // namespace engine
