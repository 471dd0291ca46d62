#pragma once

#include <filesystem>
#include <optional>
#include <string>
#include <vector>

namespace engine {

// The game's files: those that ship, found along the search paths where the first hit wins, and
// those the game writes, in one folder of its own.
class Files
{
public:
    void searchFirst(std::filesystem::path folder);
    void searchLast(std::filesystem::path folder);
    // Everything that this build of the game ships.
    void searchGame();
    const std::vector<std::filesystem::path>& searchPaths() const { return paths_; }

    // Where a resource lies, or an empty path.
    std::filesystem::path locate(const std::string& name) const;
    bool exists(const std::string& name) const { return !locate(name).empty(); }
    // The whole text of a resource; nothing if it is missing.
    std::optional<std::string> read(const std::string& name) const;

    const std::filesystem::path& writable() const { return writable_; }
    void setWritable(std::filesystem::path folder);
    std::optional<std::string> readWritten(const std::string& name) const;
    // Replaces a written file whole: a crash leaves the old one or the new one, never a part.
    // Tells whether it is safely on the disk.
    bool write(const std::string& name, const std::string& text, bool onlyForOwner = false) const;
    bool append(const std::string& name, const std::string& text) const;

private:
    std::vector<std::filesystem::path> paths_;
    std::filesystem::path writable_;
};

std::optional<std::string> readFile(const std::filesystem::path& path);

// What the build has made, and where it was made from. Both are found from where the program lies,
// in build/<preset>, so that a folder can be moved and copied.
std::filesystem::path builtResources();
std::filesystem::path sourceFolder();

} // namespace engine
