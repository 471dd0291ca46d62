/*
 * Shows the start scene in three states: just opened, in the middle of a download and in the
 * middle of loading. The two busy states are real HotUpdate and Loader objects fed with work that
 * does not finish at once. They are kept in statics, because they must live on after the opening
 * function has returned.
 */
#include "game/App.hpp"
#include "game/boot/HotUpdate.hpp"
#include "game/boot/Loader.hpp"
#include "game/boot/StartScene.hpp"
#include "rehearsal/screens/Features.hpp"
#include "rehearsal/screens/Showing.hpp"

// The start screen with half of the game loaded.
static void loadHalf(Client& client)
{
    client.loop().scenes.replace(make<StartScene>([] {}));
    client.pass(0.1);
    static std::unique_ptr<Loader> loader;
    // The steps do nothing; only their number, 120, gives the loader something to count through.
    const App::Step nothing{"nothing", [] {}};
    loader = std::make_unique<Loader>(std::vector(120, nothing), [] {});
}

// The server has something new, and half of it is here.
static void updateResources(Client& client)
{
    struct HalfWay : Downloads
    {
        void fetch(const std::string& url, const std::filesystem::path&, Then<double> progress,
                   Then<bool> done) override
        {
            // An archive reports progress of 48 and never calls done, which keeps the update under
            // way; other files are done at once.
            if (url.ends_with(".zip"))
                progress(48);
            else
                done(true);
        }
    };
    client.loop().scenes.replace(make<StartScene>([] {}));
    client.pass(0.1);
    client.get("MainLayerPlayButton").setVisible(false);
    static HalfWay downloads;
    static std::unique_ptr<HotUpdate> update;
    update = std::make_unique<HotUpdate>(downloads, "");
    update->initFileList({"12.zip"});
    update->updateFiles();
}

std::vector<ScreenPath> bootScreens()
{
    return {
        {"StartScene", scene<StartScene>([] {})},
        {"StartSceneUpdating", updateResources},
        {"StartSceneLoading", loadHalf},
    };
}
