/*
 * Reads the sources as text and checks that includes point in one direction, so that lower layers
 * don't depend on higher ones; a last test checks that each door is known to ways(). Both include
 * tests walk folders below the source folder, gather the offenders and fail at the end with the
 * whole list. They know nothing of the preprocessor: what counts is a line that begins with the
 * include and a quoted path.
 */
#include "engine/Files.hpp"
#include "game/Ways.hpp"

#include <gmock/gmock.h>

#include <algorithm>
#include <filesystem>
#include <fstream>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

using namespace testing;
namespace fs = std::filesystem;

// The rooms of the client, from the ground up: each may know those before it. The files beside the
// rooms (App, GameSession, Ways, Huds) are what everybody meets through, and know all.
static const std::vector<std::string> order{
    "common",   "player",   "scenes", "overlay", "net",      "pieces", "bulletin",  "account",
    "guide",    "role",     "battle", "quest",   "shop",     "pet",    "bag",       "heroes",
    "goddess",  "campaign", "hud",    "arena",   "camp",     "tower",  "worldboss", "guild",
    "activity", "lottery",  "mail",   "city",    "tutorial", "boot",   "login",     "tools"};

static std::size_t heightOf(const std::string& room)
{
    // A room that isn't listed gets order.size(), above all others.
    return static_cast<std::size_t>(std::ranges::find(order, room) - order.begin());
}

TEST(Rooms, KnowOnlyThoseBelowThem)
{
    constexpr std::string_view include = "#include \"game/";
    const fs::path game = engine::sourceFolder() / "src/game";
    std::vector<std::string> wrong;
    for (const auto& entry : fs::recursive_directory_iterator(game)) {
        const fs::path file = entry.path().lexically_relative(game);
        // Files right in the game folder have no parent path here and are passed over, as they may
        // know all.
        if (!entry.is_regular_file() || !file.has_parent_path()) continue;
        const std::string room = *file.begin();
        EXPECT_LT(heightOf(room), order.size()) << room << " has no place in the order";
        std::ifstream text(entry.path());
        for (std::string line; std::getline(text, line);) {
            // Ends the room's name: game/role/Effects.hpp gives role. Without a second slash it is
            // one of the files beside the rooms, which everybody may include.
            const auto end = line.find('/', include.size());
            if (!line.starts_with(include) || end == std::string::npos) continue;
            const std::string known = line.substr(include.size(), end - include.size());
            // A room may include itself. role has place 9 and battle 10, so battle may know role
            // but not the other way round.
            if (heightOf(known) > heightOf(room))
                wrong.push_back(file.string() + " knows " + known);
        }
    }
    EXPECT_THAT(wrong, IsEmpty());
}

// Who includes what of the folders that the project is made of.
TEST(Folders, KnowOnlyThoseBelowThem)
{
    // Each folder with those it mustn't include. What a row leaves out is allowed, so src/game may
    // use engine, mox and rules, and server may use rules.
    const std::vector<std::pair<std::string, std::vector<std::string>>> strangers{
        {"src/engine", {"mox", "rules", "game", "server", "rehearsal"}},
        {"src/mox", {"rules", "game", "server", "rehearsal"}},
        {"src/rules", {"engine", "mox", "game", "server", "rehearsal"}},
        {"src/game", {"server", "rehearsal"}},
        {"server", {"engine", "mox", "game", "rehearsal"}}};
    std::vector<std::string> wrong;
    for (const auto& [folder, unknown] : strangers)
        for (const auto& entry :
             fs::recursive_directory_iterator(engine::sourceFolder() / folder)) {
            std::ifstream text(entry.path());
            for (std::string line; std::getline(text, line);)
                for (const std::string& one : unknown)
                    if (line.starts_with("#include \"" + one + "/"))
                        wrong.push_back(entry.path().string() + " knows " + one);
        }
    EXPECT_THAT(wrong, IsEmpty());
}

TEST(Doors, LeadSomewhere)
{
    std::vector<std::string_view> closed;
    for (const Door door : doors::all)
        if (!ways().contains(door)) closed.push_back(door.screen);
    EXPECT_THAT(closed, IsEmpty());
}
