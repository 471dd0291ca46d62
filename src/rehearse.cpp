#include "balance.hpp"
#include "engine/Guard.hpp"
#include "rehearsal/Monkeys.hpp"
#include "rehearsal/Screens.hpp"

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
    "rehearse --balance [xFIGHTS] [+LEVELS] [SECTION ... | elite | hell | night | arena | boss | "
    "camp | tower | heroes [1500]]\n"
    "  lets three kinds of players fight, and tells how they did\n";

// SEED, STEPS and SCREEN; whatever is missing has a default.
static bool letMonkeysPlay(std::vector<std::string> arguments)
{
    arguments.resize(3);
    const auto number = [](const std::string& text, int otherwise) {
        return text.empty() ? otherwise : std::stoi(text);
    };
    return findsNothing(static_cast<std::uint32_t>(number(arguments[0], 1)),
                        number(arguments[1], 0), arguments[2]);
}

int main(int count, char** values)
try {
    const std::vector<std::string> arguments(values + 1, values + count);
    const std::string what = arguments.empty() ? "" : arguments[0];
    const std::vector<std::string> rest(arguments.begin() + !arguments.empty(), arguments.end());
    if (what == "--monkey") return letMonkeysPlay(rest) ? 0 : 1;
    if (what == "--pictures" && !rest.empty())
        return savePictures(rest[0], {rest.begin() + 1, rest.end()}) == 0 ? 0 : 1;
    if (what == "--balance") {
        playBalance(rest);
        return 0;
    }
    fmt::print(stderr, "{}", usage);
    return 2;
} catch (const std::exception&) {
    engine::reportFailure();
    return 1;
}
