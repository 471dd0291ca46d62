#pragma once

#include "mox/AssetsManager.hpp"

#include <filesystem>
#include <memory>
#include <string>
#include <vector>

namespace engine {
class Label;
class Node;
} // namespace engine

// Brings the resources that changed since this client was built, before the game loads. They are
// unpacked into a folder of their own that is searched first, so that a new file takes the place of
// the one that shipped. What is still to come stands in a list on the disk: an update cut short
// goes on next time, and so does one that lacks an archive. The game starts all the same.
class HotUpdate
{
public:
    // `directory` is where the server keeps the archives for this kind of device.
    // What an older client had brought goes, if newer resources ship with this one. What somebody
    // has deleted comes again.
    HotUpdate(engine::Downloads& downloads, std::string directory);
    ~HotUpdate();

    static constexpr int init_version = 4; // of the resources that ship
    int getVersion() const;
    void setVersion(int version);

    // Adds to what is still to come. False if the list can't be stored: then the new version must
    // not be either, or those archives would never come.
    bool initFileList(const std::vector<std::string>& names);
    void updateFiles();
    bool isFinished() const { return finished_; }
    // Whether this update or an earlier one has brought files that take the place of shipped ones.
    bool hasFiles() const;
    void printFileList() const;
    // What has come can't be loaded. The next HotUpdate fetches all of it anew.
    static void setAside();

    // A name that can be part of an address and of a path without leading anywhere else.
    static bool harmless(const std::string& name);

private:
    struct Archive
    {
        std::string name;
        // Unpacked while an older one is missing. Once that has come, its turn comes again: it may
        // have newer versions of the same files.
        bool early = false;
    };

    void add(const std::string& name, bool early = false);
    void showLabels();
    void fetchNext();
    void arrived();
    void failed(engine::AssetsManager::Problem problem);
    void finish();
    bool saveList() const;

    engine::Downloads& downloads_;
    std::string directory_;
    std::filesystem::path folder_;
    std::vector<Archive> pending_; // the oldest first, since a later one may replace its files
    std::size_t next_ = 0;         // those before it could not be had today
    std::unique_ptr<engine::AssetsManager> downloader_;
    std::weak_ptr<engine::Label> progress_;
    std::vector<std::weak_ptr<engine::Node>> shown_; // on the start screen
    bool finished_ = false;
};
