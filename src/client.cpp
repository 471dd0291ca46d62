/*
 * Starts the client and takes one of three ways: writing workbooks, the level editor, or the game
 * itself. The command line becomes Options, from which main picks the way. Each way builds its own
 * Loop first, and edit and play then hang a display on it and empty app before these locals go.
 * The process ends with 0 for success, 1 for a failure and 2 for arguments that parse does not
 * accept.
 */
#include "engine/Display.hpp"
#include "engine/Loop.hpp"
#include "game/App.hpp"
#include "game/boot/Start.hpp"
#include "game/boot/StartScene.hpp"
#include "game/player/GameData.hpp"
#include "game/tools/RunEditor.hpp"
#include "game/tools/WriteWorkbooks.hpp"
#include "mox/HttpSender.hpp"
#include "mox/Mox.hpp"

#include <fmt/format.h>

#include <chrono>
#include <csignal>
#include <cstdlib>
#include <optional>
#include <string>
#include <thread>
#include <vector>

using namespace engine;

namespace {

struct Options
{
    std::filesystem::path data; // where the game keeps what it writes
    std::string server = build::serverUrl;
    bool once = false;
    std::optional<std::filesystem::path> workbooks;
    std::optional<std::filesystem::path> editor;
    bool oldEditor = false;
};

constexpr const char* usage =
    "client [--data FOLDER] [--server URL] [--once]\n"
    "  --once  starts without a window, gets as far as the log-in, and ends\n"
    "client --workbooks FOLDER\n"
    "  writes the designers' workbooks from the game's definitions, but never over one\n"
    "client [--data FOLDER] --editor FOLDER | --old-editor FOLDER\n"
    "  opens the level editor on the workbooks of this folder\n";

constexpr const char* runsAlready =
    "the game runs already; close it, or name another folder with --data\n";

// XDG_DATA_HOME wins if it is set; otherwise HOME counts, and without that the current folder.
// With HOME at /home/me the result is /home/me/.local/share followed by build::folder.
std::filesystem::path homeFolder()
{
    if (const char* const folder = std::getenv("XDG_DATA_HOME"))
        return std::filesystem::path(folder) / build::folder;
    const char* const home = std::getenv("HOME");
    return std::filesystem::path(home ? home : ".") / ".local/share" / build::folder;
}

std::optional<Options> parse(const std::vector<std::string>& arguments)
{
    Options options;
    options.data = homeFolder();
    for (std::size_t i = 0; i < arguments.size(); ++i) {
        const std::string& name = arguments[i];
        // An option that needs a value but stands last fits no branch, so main prints the usage.
        // The value itself is not looked at: after --data, even --once is taken as a folder.
        const bool hasValue = i + 1 < arguments.size();
        if (name == "--once")
            options.once = true;
        else if (name == "--data" && hasValue)
            options.data = arguments[++i];
        else if (name == "--server" && hasValue)
            options.server = arguments[++i];
        else if (name == "--workbooks" && hasValue)
            options.workbooks = arguments[++i];
        else if ((name == "--editor" || name == "--old-editor") && hasValue) {
            options.oldEditor = name == "--old-editor";
            options.editor = arguments[++i];
        } else
            return {};
    }
    return options;
}

// Presses Play and waits for the log-in.
int startOnce(Loop& loop, Display& display)
{
    using Clock = std::chrono::steady_clock;
    // The steady clock keeps a change of the system's time from cutting the wait short or drawing
    // it out.
    const auto start = Clock::now();
    pressPlay();
    while (loop.scenes.current()->name() == "StartScene") {
        if (Clock::now() - start > std::chrono::seconds(60)) {
            fmt::print(stderr, "the game did not get past its start screen\n");
            return 1;
        }
        loop.frame();
        display.draw(*loop.scenes.current());
        std::this_thread::sleep_for(std::chrono::milliseconds(5));
    }
    fmt::print("from Play to {} in {:.2f} s\n", loop.scenes.current()->name(),
               std::chrono::duration<double>(Clock::now() - start).count());
    // Getting past the start screen is not enough: a failure counted on the way makes the result 1
    // as well.
    return failures() == 0 ? 0 : 1;
}

bool makeWorkbooks(const std::filesystem::path& folder)
{
    Loop loop(std::make_unique<SystemClock>());
    loop.files.searchGame();
    return writeWorkbooks(GameData(), folder);
}

bool edit(const Options& options)
{
    auto time = std::make_unique<ManualClock>(SystemClock().now());
    // Taken before the loop becomes the clock's owner; it stays valid until the loop goes.
    ManualClock& clock = *time;
    Loop loop(std::move(time));
    loop.files.searchGame();
    loop.files.setWritable(options.data);
    // Claimed before there is a display, so a second editor on the same folder ends without
    // opening a window.
    if (!loop.files.claimWritable()) {
        fmt::print(stderr, "{}", runsAlready);
        return false;
    }
    Mox device(std::make_unique<HttpSender>());
    Display display(Display::Kind::window, build::title);
    loop.display = &display;
    runEditor(display, clock, *options.editor, options.oldEditor);
    app.clear();
    return true;
}

int play(const Options& options)
{
    // The 0 leaves a driver that is already set in the environment as it is.
    if (options.once) setenv("SDL_AUDIODRIVER", "dummy", 0); // nobody listens
    Loop loop(std::make_unique<SystemClock>());
    loop.files.searchGame();
    loop.files.setWritable(options.data);
    Mox device(std::make_unique<HttpSender>());
    Display display(options.once ? Display::Kind::unseen : Display::Kind::window, build::title);
    loop.display = &display;
    app.server = options.server;
    loop.scenes.replace(make<StartScene>(pressPlay));
    loop.frame();
    // If the folder cannot be claimed, the game with a window goes on after showSecondWindow,
    // while --once ends with 1 before Play is pressed.
    const bool alone = loop.files.claimWritable();
    if (!alone) showSecondWindow();
    int result = 0;
    if (options.once && !alone) {
        fmt::print(stderr, "{}", runsAlready);
        result = 1;
    } else if (options.once)
        result = startOnce(loop, display);
    else
        while (display.pump(loop)) {
            loop.frame();
            display.draw(*loop.scenes.current());
        }
    // Scenes and app are emptied while display, device and loop still exist; those are destroyed
    // on return, in the reverse order of their making.
    loop.scenes.clear();
    app.clear();
    return result;
}

} // namespace

int main(int count, char** values)
try {
    const auto options = parse({values + 1, values + count});
    if (!options) {
        fmt::print(stderr, "{}", usage);
        return 2;
    }
    std::signal(SIGXFSZ, SIG_IGN); // a file that may not grow is a full disk, and no end
    if (options->workbooks) return makeWorkbooks(*options->workbooks) ? 0 : 1;
    if (options->editor) return edit(*options) ? 0 : 1;
    return play(*options);
} catch (const std::exception&) {
    reportFailure();
    return 1;
}
