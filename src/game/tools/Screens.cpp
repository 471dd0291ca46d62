/*
 * Opens screens from a table by name, lets them settle and saves a picture of each. Time comes
 * from a manual clock that moves in steps of a sixtieth of a second, so the result doesn't hang on
 * how fast the machine is. The pictures are taken in the order of the table, not in that of the
 * names asked for.
 */
#include "game/tools/Screens.hpp"

#include "engine/Display.hpp"
#include "engine/Loop.hpp"
#include "game/boot/Loader.hpp"
#include "game/boot/StartScene.hpp"
#include "game/common/Screen.hpp"
#include "game/tools/Sampler.hpp"

#include <algorithm>
#include <cstdio>

// Puts a screen on a scene of its own.
template <class T, class... Arguments>
static void alone(Arguments... arguments)
{
    auto scene = make<Scene>("Pictures");
    scene->add(make<T>(arguments...));
    loop().scenes.replace(scene);
}

// The start screen with half of the game loaded.
static void loadHalf()
{
    auto scene = make<StartScene>([] {});
    loop().scenes.replace(scene);
    loop().frame();
    // Static, so that the loader lives on after this function while the frames of pass() run. Its
    // 120 empty steps stand against about 60 frames in the default settling time of one second.
    static std::unique_ptr<Loader> loader;
    const App::Step nothing{"nothing", [] {}};
    loader = std::make_unique<Loader>(std::vector(120, nothing), [] {});
}

const std::vector<ScreenPath>& screenPaths()
{
    static const std::vector<ScreenPath> paths{
        {"Sampler", [] { alone<Sampler>(); }},
        {"SamplerTexts", [] { alone<Sampler>(2); }},
        {"SamplerDrawing", [] { alone<Sampler>(3); }},
        {"StartScene", [] { loop().scenes.replace(make<StartScene>([] {})); }},
        {"StartSceneLoading", loadHalf},
    };
    return paths;
}

static void pass(ManualClock& clock, double seconds)
{
    constexpr double frame = 1 / 60.0;
    for (double passed = 0; passed < seconds; passed += frame) {
        clock.advance(frame);
        loop().frame();
    }
}

int savePictures(Display& display, ManualClock& clock, const std::filesystem::path& folder,
                 const std::vector<std::string>& names)
{
    std::filesystem::create_directories(folder);
    int missed = 0;
    // Unknown names count as missed but don't stop the others. Without names this loop does
    // nothing and the next one takes the whole table.
    for (const std::string& name : names)
        if (std::ranges::find(screenPaths(), name, &ScreenPath::name) == screenPaths().end()) {
            std::printf("%s: there is no such screen\n", name.c_str());
            ++missed;
        }
    for (const ScreenPath& path : screenPaths()) {
        if (!names.empty() && std::ranges::find(names, path.name) == names.end()) continue;
        // The count of failures runs on over the screens, so only a rise since this point marks
        // the present one as failed.
        const int before = failures();
        guard([&] {
            path.open();
            pass(clock, path.settle);
            display.save(*loop().scenes.current(), folder / (path.name + ".png"));
        });
        if (failures() > before) ++missed;
        std::printf("%s%s\n", path.name.c_str(), failures() > before ? ": failed" : "");
    }
    return missed;
}
