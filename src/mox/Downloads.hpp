#pragma once

#include "engine/Then.hpp"

#include <filesystem>
#include <memory>
#include <string>

namespace engine {

// Brings files from a server to the disk, within the frame loop.
class Downloads
{
public:
    virtual ~Downloads() = default;

    // Told how much of it is here, in percent, then once whether the file is complete. An
    // incomplete one is removed.
    virtual void fetch(const std::string& url, const std::filesystem::path& file,
                       Then<double> progress, Then<bool> done) = 0;
};

// The same caution as for messages: certificates are checked, no other host, nothing endless.
class HttpDownloads : public Downloads
{
public:
    HttpDownloads();
    ~HttpDownloads() override;

    void fetch(const std::string& url, const std::filesystem::path& file, Then<double> progress,
               Then<bool> done) override;

private:
    class Transfers;
    std::shared_ptr<Transfers> transfers_;
};

} // namespace engine
