/*
 * Looks up and reads the files that ship with the game, and keeps its written ones so that a crash
 * or a full disk costs little. Shipped files are found along paths_, in order. Written ones live
 * in writable_, which has to be set first: without it reading gives nothing and writing fails.
 * Both write and writeTwice, like the repairs in readSound, go through store to replace. What
 * replace can't put on the disk waits in refused_, where readWritten looks before the disk and
 * which writeRest tries again.
 */
#include "engine/Files.hpp"

#include <fmt/format.h>

#include <algorithm>
#include <cerrno>
#include <fcntl.h>
#include <fstream>
#include <sstream>
#include <sys/file.h>
#include <unistd.h>

namespace fs = std::filesystem;

namespace engine {

std::optional<std::string> readFile(const fs::path& path)
{
    std::ifstream file(path, std::ios::binary);
    // On Linux a folder can be opened as a stream too, so it is ruled out separately. An empty
    // file gives an empty text, not nothing.
    if (!file || fs::is_directory(path)) return std::nullopt;
    std::ostringstream text;
    text << file.rdbuf();
    return std::move(text).str();
}

void Files::searchFirst(fs::path folder)
{
    paths_.insert(paths_.begin(), std::move(folder));
}
void Files::searchLast(fs::path folder)
{
    paths_.push_back(std::move(folder));
}

fs::path builtResources()
{
    return fs::read_symlink("/proc/self/exe").parent_path() / "resource";
}
fs::path sourceFolder()
{
    // For a program at /a/build/debug/game the resources are /a/build/debug/resource, and three
    // steps up from there lead to /a.
    return builtResources().parent_path().parent_path().parent_path();
}

void Files::searchGame()
{
    // The built resources come before those of the source, and each folder before its ui, so a
    // name found in several is taken from the earliest.
    for (const fs::path& folder : {builtResources(), sourceFolder() / "resource"}) {
        searchLast(folder);
        searchLast(folder / "ui");
    }
}

fs::path Files::locate(const std::string& name) const
{
    if (name.empty()) return {};
    std::error_code ignored;
    for (const fs::path& folder : paths_)
        if (fs::path path = folder / name; fs::is_regular_file(path, ignored)) return path;
    return {};
}

std::optional<std::string> Files::read(const std::string& name) const
{
    const fs::path path = locate(name);
    return path.empty() ? std::nullopt : readFile(path);
}

void Files::setWritable(fs::path folder)
{
    std::error_code error;
    fs::create_directories(folder, error);
    if (error) fmt::print("{} can't be made: {}\n", folder.string(), error.message());
    writable_ = std::move(folder);
}

bool Files::claimWritable() const
{
    // The lock goes with the program, however that ends.
    const int folder = ::open(writable_.c_str(), O_RDONLY | O_DIRECTORY | O_CLOEXEC);
    // The descriptor is left open, as closing it would release the lock. Only a lock held
    // elsewhere gives false: a folder that can't be opened, or locked for another reason, counts
    // as claimed.
    return folder < 0 || ::flock(folder, LOCK_EX | LOCK_NB) == 0 || errno != EWOULDBLOCK;
}

// Somebody else's, such as those of a start as root. It is as good as ever for whoever may read it.
static bool isClosed(const fs::path& path)
{
    const int file = ::open(path.c_str(), O_RDONLY | O_CLOEXEC);
    if (file < 0) return errno == EACCES || errno == EPERM;
    ::close(file);
    return false;
}

std::optional<std::string> Files::readWritten(const std::string& name) const
{
    if (writable_.empty()) return std::nullopt;
    // A refused text is newer than what the disk holds, so it goes first.
    const auto refused = std::ranges::find(refused_, name, &Written::name);
    if (refused != refused_.end()) return refused->text;
    auto text = readFile(writable_ / name);
    std::error_code none;
    // Past this line the file exists but could not be read.
    if (text || !fs::exists(writable_ / name, none)) return text;
    if (isClosed(writable_ / name))
        fmt::print("{} belongs to another user and stays as it is\n", (writable_ / name).string());
    else
        setAside(name);
    return text;
}

std::optional<std::string> Files::readSound(const std::string& name,
                                            const MakesSense& makesSense) const
{
    const auto first = readWritten(name);
    const auto second = readWritten(secondOf(name));
    // writeTwice stores the first copy first, so where the two differ, a sound first copy is the
    // newer one and renews the second.
    if (first && makesSense(*first)) {
        if (first != second) store({secondOf(name), *first, true}); // or it would be missed one day
        return first;
    }
    // Moved away now, since writeTwice below would replace it.
    if (first) setAside(name);
    if (!second) return std::nullopt;
    if (!makesSense(*second)) {
        setAside(secondOf(name));
        return std::nullopt;
    }
    fmt::print("{} is taken from its second copy\n", (writable_ / name).string());
    writeTwice(name, *second);
    return second;
}

static bool writeAll(int file, const std::string& text)
{
    std::size_t written = 0;
    while (written < text.size()) {
        // A call may take only part of the text; the next round offers the rest.
        const ssize_t part = ::write(file, text.data() + written, text.size() - written);
        if (part <= 0) return false;
        written += static_cast<std::size_t>(part);
    }
    // Without this the rename in replace could reach the disk ahead of the text, and a crash could
    // leave an empty file under the real name.
    return ::fsync(file) == 0;
}

// A new name is on the disk once its folder is.
static void syncFolder(const fs::path& path)
{
    const int folder = ::open(path.c_str(), O_RDONLY | O_DIRECTORY | O_CLOEXEC);
    if (folder < 0) return;
    ::fsync(folder);
    ::close(folder);
}

bool Files::write(const std::string& name, const std::string& text) const
{
    return store({name, text, false});
}

bool Files::writeTwice(const std::string& name, const std::string& text) const
{
    // Only the first copy decides the result. The second is begun after the first is finished, so
    // a crash spoils at most one.
    const bool stored = store({name, text, true});
    store({secondOf(name), text, true});
    return stored;
}

bool Files::store(Written file) const
{
    if (writable_.empty()) return false;
    // An older text of this name has to go, or writeRest would later put it over the newer one.
    std::erase_if(refused_, [&file](const Written& one) { return one.name == file.name; });
    if (replace(file)) return true;
    refused_.push_back(std::move(file));
    return false;
}

bool Files::writeRest() const
{
    std::erase_if(refused_, [this](const Written& file) { return replace(file); });
    return refused_.empty();
}

bool Files::replace(const Written& written) const
{
    const fs::path path = writable_ / written.name;
    // In the same folder, so that the rename stays within one file system and swaps the files in
    // one step.
    const fs::path beside = path.string() + ".new";
    // Renaming asks for rights to the folder, not to the file, so it could replace a file that
    // this user may not even read.
    if (isClosed(path)) return false;
    std::error_code error;
    fs::create_directories(path.parent_path(), error);
    // A leftover from an interrupted attempt would make O_EXCL fail. A file made afresh also gets
    // its mode from the call, which an existing one would not.
    fs::remove(beside, error);
    const int file =
        ::open(beside.c_str(), O_WRONLY | O_CREAT | O_EXCL, written.onlyForOwner ? 0600 : 0644);
    if (file < 0) return false;
    const bool whole = writeAll(file, written.text);
    if (::close(file) != 0 || !whole) {
        fs::remove(beside, error);
        return false;
    }
    fs::rename(beside, path, error);
    if (!error) syncFolder(path.parent_path());
    return !error;
}

void Files::setAside(const std::string& name) const
{
    const fs::path path = writable_ / name;
    std::error_code error;
    // Where x.broken-1 is taken, the file becomes x.broken-2, so earlier ones are kept.
    int number = 1;
    const auto aside = [&] { return fmt::format("{}.broken-{}", path.string(), number); };
    while (fs::exists(aside(), error)) ++number;
    const fs::path kept = aside();
    fs::rename(path, kept, error);
    fmt::print("{} can't be read and {} kept as {}\n", path.string(), error ? "can't be" : "was",
               kept.string());
}

bool Files::append(const std::string& name, const std::string& text) const
{
    // Unlike store, this adds to the file in place and keeps nothing in refused_: a text that
    // fails here is not tried again.
    if (writable_.empty()) return false;
    const fs::path path = writable_ / name;
    std::error_code ignored;
    fs::create_directories(path.parent_path(), ignored);
    std::ofstream file(path, std::ios::binary | std::ios::app);
    file << text;
    return static_cast<bool>(file.flush());
}

} // namespace engine
