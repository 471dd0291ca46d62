#pragma once

#include <filesystem>
#include <memory>
#include <string>

namespace engine {

// Unpacks an archive that came from outside, a little at a time, so that the game goes on
// meanwhile. Everything lands in a folder beside the target first and moves in only when all of it
// is there, whole or not at all: what a sudden end interrupts, the next start finishes. An archive
// that would write anywhere else, brings links or swells beyond reason is refused as a whole.
class Unpacker
{
public:
    Unpacker(const std::filesystem::path& archive, std::filesystem::path target);
    ~Unpacker();

    enum class State
    {
        going,
        done,
        failed
    };
    // Works for about so many seconds.
    State work(double seconds);
    const std::string& problem() const { return problem_; }

    // Moves in what an earlier run has unpacked but couldn't move in to the end. To be called
    // before anything is read from the target.
    static void finish(const std::filesystem::path& target);

private:
    struct Reader;
    bool unpackNext(); // false at the end
    void unpackFile(const std::filesystem::path& to);
    void moveIn();

    std::unique_ptr<Reader> reader_;
    std::filesystem::path target_;
    std::filesystem::path beside_;
    std::string problem_;
    std::uintmax_t bytes_ = 0;
    int files_ = 0;
    State state_ = State::going;
};

} // namespace engine
