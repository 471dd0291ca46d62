/*
 * Picks one of several ways to let programs play the game, by the first word of the command line.
 * The words after it are passed on as that mode's own arguments, with defaults for most that are
 * missing. The exit status is 0 for success, 1 for a failed run or an exception, and 2 with the
 * usage text if the command isn't understood.
 */
#include "balance.hpp"
#include "engine/Guard.hpp"
#include "month.hpp"
#include "rehearsal/Crowd.hpp"
#include "rehearsal/Monkeys.hpp"
#include "rehearsal/Screens.hpp"
#include "rehearsal/Survival.hpp"
#include "rehearsal/Survivor.hpp"

#include <fmt/format.h>

#include <cstdint>
#include <string>
#include <vector>

// The game played by programs, on a server in the same process and without a window: for pictures
// of its screens, for faults that nobody thought of, and for tuning.

static constexpr const char* usage =
    "rehearse --pictures FOLDER [SCREEN ...]\n"
    "  saves a picture of each screen, or of those that are named\n"
    "rehearse --monkey [SEED [STEPS [SCREEN]]]\n"
    "  plays at random until something is wrong, or so many STEPS. FirstStart in place of a\n"
    "  SCREEN is a new player, Fight any kind of fight\n"
    "rehearse --balance [FOLDER] [xFIGHTS] [+LEVELS]\n"
    "         [SECTION ... | elite | hell | night | arena | boss | camp | tower | heroes [1500]]\n"
    "  lets three kinds of players fight, and tells how they did\n"
    "rehearse --month [FOLDER [DAYS]]\n"
    "  lets three kinds of players live with the game for a month, and tells how far they came\n"
    "rehearse --crowd URL [PLAYERS [SECONDS]]\n"
    "  lets so many players at once ask a game server, and tells how long its answers took\n"
    "rehearse --kill [SEED [KILLS]]\n"
    "  kills clients and server at random while they play, and compares what everybody owns\n";

// SEED, STEPS and SCREEN; whatever is missing has a default.
static bool letMonkeysPlay(std::vector<std::string> arguments)
{
    // Missing arguments become empty texts, and any beyond the third are dropped.
    arguments.resize(3);
    const auto number = [](const std::string& text, int otherwise) {
        // An empty text also takes the default, so a SCREEN can be named with "" for SEED and
        // STEPS. Anything that isn't a number makes stoi throw, which main turns into status 1.
        return text.empty() ? otherwise : std::stoi(text);
    };
    return findsNothing(static_cast<std::uint32_t>(number(arguments[0], 1)),
                        number(arguments[1], 0), arguments[2]);
}

int main(int count, char** values)
try {
    const std::vector<std::string> arguments(values + 1, values + count);
    const std::string what = arguments.empty() ? "" : arguments[0];
    // The negation counts as 0 or 1: it skips the mode if there is one and stays at the end of an
    // empty list otherwise.
    const std::vector<std::string> rest(arguments.begin() + !arguments.empty(), arguments.end());
    if (what == "--monkey") return letMonkeysPlay(rest) ? 0 : 1;
    // Any result but 0 becomes 1. Passed on as it is, a 256 would look like success, as POSIX
    // keeps only the low eight bits of the status.
    if (what == "--pictures" && !rest.empty())
        return savePictures(rest[0], {rest.begin() + 1, rest.end()}) == 0 ? 0 : 1;
    if (what == "--balance") {
        playBalance(rest);
        return 0;
    }
    if (what == "--month") {
        playMonth(rest);
        return 0;
    }
    if (what == "--crowd" && !rest.empty()) {
        const auto number = [&rest](std::size_t at, int otherwise) {
            // Place 0 is the URL, so PLAYERS is at 1 and SECONDS at 2. With "URL 50" there are 50
            // players for 60 seconds.
            return rest.size() > at ? std::stoi(rest[at]) : otherwise;
        };
        crowd(rest[0], number(1, 20), number(2, 60));
        return 0;
    }
    if (what == "--kill") {
        constexpr int aFewMinutes = 300;
        // stoul also takes seeds above 2147483647, where stoi would throw.
        const auto seed = rest.empty() ? 1 : std::stoul(rest[0]);
        const int kills = rest.size() > 1 ? std::stoi(rest[1]) : aFewMinutes;
        return survives(static_cast<std::uint32_t>(seed), kills) ? 0 : 1;
    }
    // Absent from the usage text, as it is for the processes that --kill starts. A third word
    // other than "fights" counts as false.
    if (what == "--survivor" && rest.size() == 3) // started by --kill
        playUntilKilled(rest[0], rest[1], rest[2] == "fights");
    fmt::print(stderr, "{}", usage);
    return 2;
} catch (const std::exception&) {
    engine::reportFailure();
    return 1;
}
