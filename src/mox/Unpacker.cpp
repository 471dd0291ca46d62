/*
 * Unpacks a zip archive in small steps and puts its files in place in one go. The constructor
 * clears up after earlier runs and opens the archive, each call of work unpacks entries into
 * .unpacking, and after the last entry moveIn renames that folder to .complete. This rename is the
 * turning point: before it the folder is thrown away, after it finish can complete the move at any
 * later time. Errors are thrown inside and end up in state_ and problem_.
 */
#include "mox/Unpacker.hpp"

#include "engine/Guard.hpp"

#include <archive.h>
#include <archive_entry.h>
#include <fmt/format.h>

#include <algorithm>
#include <array>
#include <chrono>
#include <fcntl.h>
#include <fstream>
#include <unistd.h>
#include <utility>
#include <vector>

namespace engine {

namespace fs = std::filesystem;

// 2 GiB, or 2147483648 bytes, over all files together. The shift is done in uintmax_t because the
// value doesn't fit an int of 32 bits.
static constexpr std::uintmax_t mostBytes = std::uintmax_t{2} << 30;
static constexpr int mostFiles = 50'000;

struct Unpacker::Reader
{
    explicit Reader(const fs::path& path)
    {
        archive_read_support_format_zip(handle.get());
        constexpr std::size_t block = 64 << 10;
        if (archive_read_open_filename(handle.get(), path.c_str(), block) != ARCHIVE_OK) fail();
    }
    [[noreturn]] void fail() const
    {
        const char* const why = archive_error_string(handle.get());
        throw Error(why ? why : "no proper archive");
    }

    // Frees the archive even if the constructor throws from fail, since members are complete by
    // then.
    std::unique_ptr<archive, decltype(&archive_read_free)> handle{archive_read_new(),
                                                                  archive_read_free};
    // Belongs to the archive handle and is overwritten by the next header, so it must not be freed
    // or kept.
    archive_entry* entry = nullptr;
};

Unpacker::Unpacker(const fs::path& archive, fs::path target)
    : target_(std::move(target)),
      beside_(target_ / ".unpacking")
{
    try {
        // An update that was left in .complete has to go in first, or the rename in moveIn would
        // meet a folder that isn't empty.
        finish(target_);
        fs::remove_all(beside_);
        fs::create_directories(beside_);
        reader_ = std::make_unique<Reader>(archive);
    } catch (const std::exception& error) {
        problem_ = error.what();
        state_ = State::failed;
    }
}

Unpacker::~Unpacker()
{
    std::error_code error;
    // The overload with an error code keeps the destructor from throwing. A .complete folder is
    // left alone here, for finish to pick up.
    fs::remove_all(beside_, error);
}

Unpacker::State Unpacker::work(double seconds)
{
    using Clock = std::chrono::steady_clock;
    const auto end = Clock::now() + std::chrono::duration<double>(seconds);
    try {
        while (state_ == State::going) {
            // At least one entry is handled per call, even with 0 seconds. The clock is looked at
            // between entries only, so a big file can overrun the time.
            if (!unpackNext()) {
                moveIn();
                state_ = State::done;
            }
            if (Clock::now() >= end) break;
        }
    } catch (const std::exception& error) {
        problem_ = error.what();
        state_ = State::failed;
    }
    return state_;
}

// Where an entry may go, below the target.
static fs::path placeOf(archive_entry* entry)
{
    const char* const name = archive_entry_pathname_utf8(entry);
    if (!name) throw Error("a file without a readable name");
    const fs::path path = fs::u8path(name);
    // Compares whole parts of the path: "a/../b" is refused, while "a..b" is one part and passes.
    const bool climbs = std::ranges::find(path, fs::path("..")) != path.end();
    const bool strange = std::string_view(name).find('\\') != std::string_view::npos;
    if (path.empty() || path.is_absolute() || climbs || strange)
        throw Error(fmt::format("'{}' would be written outside the game's folder", name));
    const auto type = archive_entry_filetype(entry);
    if ((type != AE_IFREG && type != AE_IFDIR) || archive_entry_hardlink(entry) ||
        archive_entry_symlink(entry))
        throw Error(fmt::format("'{}' is no plain file", name));
    return path;
}

bool Unpacker::unpackNext()
{
    const int result = archive_read_next_header(reader_->handle.get(), &reader_->entry);
    if (result == ARCHIVE_EOF) return false;
    if (result != ARCHIVE_OK) reader_->fail();
    // Folders count as well. Entry 50000 still passes, the next one throws.
    if (++files_ > mostFiles) throw Error("too many files");
    const fs::path path = beside_ / placeOf(reader_->entry);
    if (archive_entry_filetype(reader_->entry) == AE_IFDIR) {
        fs::create_directories(path);
    } else {
        // A zip may hold "a/b.txt" without an entry for "a".
        fs::create_directories(path.parent_path());
        unpackFile(path);
    }
    return true;
}

void Unpacker::unpackFile(const fs::path& to)
{
    std::ofstream file(to, std::ios::binary);
    std::array<char, 64 << 10> block;
    while (true) {
        const la_ssize_t size =
            archive_read_data(reader_->handle.get(), block.data(), block.size());
        if (size < 0) reader_->fail();
        if (size == 0) break;
        // Counts what really comes out, not the size that the archive claims.
        bytes_ += static_cast<std::uintmax_t>(size);
        if (bytes_ > mostBytes) throw Error("more than an update can be");
        file.write(block.data(), size);
    }
    // Closing writes out what is still buffered, so only the check after it sees every failed
    // write.
    file.close();
    if (!file) throw Error(fmt::format("{} can't be written", to.string()));
}

// All files of a folder, each with its place in another one. Listed first: what is moved out of a
// folder must not disturb the way through it.
static std::vector<std::pair<fs::path, fs::path>> moves(const fs::path& from, const fs::path& to)
{
    // A file .unpacking/a/b.png is paired with a/b.png in the target. Folders aren't listed, so
    // empty ones don't reach the target.
    std::vector<std::pair<fs::path, fs::path>> all;
    for (const auto& entry : fs::recursive_directory_iterator(from))
        if (!entry.is_directory())
            all.emplace_back(entry.path(), to / fs::relative(entry.path(), from));
    return all;
}

static fs::path completeIn(const fs::path& target)
{
    return target / ".complete";
}

void Unpacker::moveIn()
{
    // Whatever may fail comes first, while everything is still as it was.
    for (const auto& [from, to] : moves(beside_, target_)) {
        fs::create_directories(to.parent_path());
        // A file can't be renamed over a folder, and finish would then fail at every start.
        if (fs::is_directory(to)) throw Error(fmt::format("{} is a folder", to.string()));
    }
    const int folder = ::open(beside_.c_str(), O_RDONLY | O_DIRECTORY | O_CLOEXEC);
    // Brings the contents to the disk before the rename, so that a power cut can't leave a
    // .complete with half-written files.
    if (folder >= 0) ::syncfs(folder);
    if (folder >= 0) ::close(folder);
    fs::rename(beside_, completeIn(target_)); // from here on the update counts
    finish(target_);
}

void Unpacker::finish(const fs::path& target)
{
    const fs::path complete = completeIn(target);
    if (!fs::exists(complete)) return;
    // Can be repeated after an interruption: files already moved are no longer listed, and rename
    // replaces older files in the target. The folder is removed last, as its presence tells that
    // work is left.
    for (const auto& [from, to] : moves(complete, target)) {
        fs::create_directories(to.parent_path()); // somebody may have deleted it since
        fs::rename(from, to);
    }
    fs::remove_all(complete);
}

} // namespace engine
