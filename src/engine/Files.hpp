#pragma once

#include <filesystem>
#include <functional>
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

    // Where a resource lies, or an empty path.
    std::filesystem::path locate(const std::string& name) const;
    bool exists(const std::string& name) const { return !locate(name).empty(); }
    // The whole text of a resource; nothing if it is missing.
    std::optional<std::string> read(const std::string& name) const;

    const std::filesystem::path& writable() const { return writable_; }
    void setWritable(std::filesystem::path folder);
    // Keeps the folder for this program until it ends. False if another one has it: each would
    // write its own memory over what the other has stored.
    bool claimWritable() const;
    std::optional<std::string> readWritten(const std::string& name) const;
    // Replaces a written file whole: a crash leaves the old one or the new one, never a part.
    // Tells whether it is safely on the disk. What the disk refuses is read from memory meanwhile.
    bool write(const std::string& name, const std::string& text) const;
    // What must not get lost is written twice, one after the other, and for its owner alone.
    bool writeTwice(const std::string& name, const std::string& text) const;
    // The text that makes sense, or nothing. Where the file is damaged, its second copy is taken.
    using MakesSense = std::function<bool(const std::string& text)>;
    std::optional<std::string> readSound(const std::string& name,
                                         const MakesSense& makesSense) const;
    static std::string secondOf(const std::string& name) { return name + ".copy"; }
    // Tries again what the disk has refused. False if it is still full, or can't be written to.
    bool writeRest() const;
    bool append(const std::string& name, const std::string& text) const;
    // Keeps a damaged file under another name, so that nothing is written over it.
    void setAside(const std::string& name) const;

private:
    struct Written
    {
        std::string name;
        std::string text;
        bool onlyForOwner;
    };
    bool store(Written file) const;
    bool replace(const Written& file) const;

    std::vector<std::filesystem::path> paths_;
    std::filesystem::path writable_;
    mutable std::vector<Written> refused_;
};

std::optional<std::string> readFile(const std::filesystem::path& path);

// What the build has made, and where it was made from. Both are found from where the program lies,
// in build/<preset>, so that a folder can be moved and copied.
std::filesystem::path builtResources();
std::filesystem::path sourceFolder();

} // namespace engine
