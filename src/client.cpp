#include "engine/Display.hpp"
#include "engine/Loop.hpp"
#include "game/tools/Screens.hpp"

#include <cstdio>
#include <span>
#include <string_view>

using namespace engine;

static void addResources(Files& files)
{
    for (const char* const folder : {GAME_RESOURCES, GAME_SOURCES "/resource"}) {
        files.searchLast(folder);
        files.searchLast(std::filesystem::path(folder) / "ui");
    }
}

static int takePictures(std::span<char*> arguments)
{
    if (arguments.empty()) {
        std::puts("client --pictures DIR [NAME ...]");
        return 2;
    }
    auto ownClock = std::make_unique<ManualClock>();
    ManualClock& clock = *ownClock;
    Loop loop(std::move(ownClock));
    addResources(loop.files);
    setStrict(true);
    Display display(Display::Kind::unseen, "game");
    loop.display = &display;
    const std::vector<std::string> names(arguments.begin() + 1, arguments.end());
    return savePictures(display, clock, arguments.front(), names) == 0 ? 0 : 1;
}

int main(int count, char** values)
{
    const std::span arguments(values + 1, static_cast<std::size_t>(count - 1));
    if (!arguments.empty() && std::string_view(arguments.front()) == "--pictures")
        return takePictures(arguments.subspan(1));
    Loop loop(std::make_unique<SystemClock>());
    addResources(loop.files);
    Display display(Display::Kind::window, "game");
    loop.display = &display;
    loop.scenes.replace(make<Scene>("Start"));
    while (display.pump(loop)) {
        loop.frame();
        if (Scene* const scene = loop.scenes.current()) display.draw(*scene);
    }
    return 0;
}
