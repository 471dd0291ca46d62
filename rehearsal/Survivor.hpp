#pragma once

#include <filesystem>
#include <map>
#include <string>

// What a player has done, noted beside his device's memory so that it outlives him. Each deed is
// begun, and is sure as soon as he may rely on it: it was answered, or waits on the disk.
class Deeds
{
public:
    static inline const std::string fight = "fight", pay = "pay", buy = "buy", sell = "sell";

    explicit Deeds(const std::filesystem::path& device);

    void begin(const std::string& deed) const { note("begun " + deed); }
    void assure(const std::string& deed) const { note("sure " + deed); }
    // Anything else that may not change, and anything that is wrong.
    void note(const std::string& line) const;

    // How often each line was noted.
    std::map<std::string, int> count() const;

private:
    std::filesystem::path file_;
};

// What the survivors spend and earn, for who checks their accounts.
namespace survivor {
inline constexpr int stage = 10101;  // where the fighters fight
inline constexpr int pack = 4;       // of diamonds, that the others pay for
inline constexpr int goods = 130001; // that they buy for diamonds, and sell for coins
} // namespace survivor

// Plays a guest on this device over real HTTP, until somebody ends the process. Some fight, and the
// others go shopping, so that the accounts of each are easy to check.
[[noreturn]] void playUntilKilled(const std::filesystem::path& device, const std::string& url,
                                  bool fights);
