/*
 * Gathers the screens of all features into one list and takes their pictures. savePictures() first
 * counts the names that fit no screen, then leads a single client through the chosen paths in the
 * order of the list, lets each screen settle and saves what its scene shows. As the client is
 * shared, a path starts from wherever the one before it has ended, also after a failure.
 */
#include "rehearsal/Screens.hpp"

#include "engine/Display.hpp"
#include "engine/Guard.hpp"
#include "game/common/Build.hpp"
#include "rehearsal/screens/Features.hpp"

#include <algorithm>
#include <cstdio>

using namespace engine;

const std::vector<ScreenPath>& screenPaths()
{
    // Made at the first call and kept, so the reference that is returned stays good and later
    // calls cost nothing.
    static const auto paths = [] {
        std::vector<ScreenPath> all;
        for (const auto& screens : {
                 towerScreens,   toolScreens,      bootScreens,   loginScreens,    loadingScreens,
                 cityScreens,    questScreens,     battleScreens, hudScreens,      fightScreens,
                 overlayScreens, bulletinScreens,  heroScreens,   bagScreens,      shopScreens,
                 lotteryScreens, guideScreens,     pieceScreens,  campaignScreens, arenaScreens,
                 effectScreens,  worldBossScreens, campScreens,   activityScreens, mailScreens,
                 petScreens,     goddessScreens,
             })
            std::ranges::move(screens(), std::back_inserter(all));
        return all;
    }();
    return paths;
}

// A name stands for every screen whose own begins with it.
static bool meant(const ScreenPath& path, const std::vector<std::string>& names)
{
    // No names at all mean every screen.
    return names.empty() || std::ranges::any_of(names, [&path](const std::string& name) {
               return path.name.starts_with(name);
           });
}

int savePictures(const std::filesystem::path& folder, const std::vector<std::string>& names)
{
    setStrict(true);
    std::filesystem::create_directories(folder);
    int missed = 0;
    for (const std::string& name : names)
        if (std::ranges::none_of(screenPaths(),
                                 [&](const ScreenPath& path) { return meant(path, {name}); })) {
            std::printf("%s: there is no such screen\n", name.c_str());
            ++missed;
        }
    Client client;
    Display display(Display::Kind::unseen, build::title);
    client.loop().display = &display;
    for (const ScreenPath& path : screenPaths()) {
        if (!meant(path, names)) continue;
        // Whether a screen failed is told by the count of failures having grown while guard() ran.
        // It adds one to missed, however many pictures of its row are lacking.
        const int before = failures();
        guard([&] {
            path.open(client);
            // The first picture bears the path's own name, the next ones the names that next()
            // returns. An empty name ends the row, and a path without next() gives one picture.
            for (std::string name = path.name; !name.empty();
                 name = path.next ? path.next(client) : "") {
                client.pass(path.settle);
                display.save(client.scene(), folder / (name + ".png"));
            }
        });
        const bool failed = failures() > before;
        missed += failed;
        std::printf("%s%s\n", path.name.c_str(), failed ? ": failed" : "");
    }
    return missed;
}
