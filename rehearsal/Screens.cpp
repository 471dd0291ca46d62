#include "rehearsal/Screens.hpp"

#include "engine/Display.hpp"
#include "game/boot/Build.hpp"
#include "game/boot/HotUpdate.hpp"
#include "game/boot/Loader.hpp"
#include "game/boot/StartScene.hpp"
#include "game/login/AccountUserDefaults.hpp"
#include "game/login/BindAccount.hpp"
#include "game/login/CellphoneRegisterOrBind.hpp"
#include "game/login/ChangePassword.hpp"
#include "game/login/LoginConfirm.hpp"
#include "game/login/MenuCharacterSelection.hpp"
#include "game/login/MenuLogin.hpp"
#include "game/login/Register.hpp"
#include "game/login/ServerList.hpp"
#include "game/login/StartGame.hpp"
#include "game/scenes/LoadResourceScene.hpp"
#include "game/scenes/Screen.hpp"
#include "game/tools/Roster.hpp"
#include "game/tools/Sampler.hpp"

#include <algorithm>
#include <cstdio>

// Puts a screen on a scene of its own.
template <class T, class... Arguments>
static auto alone(Arguments... arguments)
{
    return [=](Client& client) {
        auto scene = make<Scene>("Pictures");
        scene->add(make<T>(arguments...));
        client.loop().scenes.replace(scene);
    };
}

template <class T, class... Arguments>
static auto scene(Arguments... arguments)
{
    return [=](Client& client) { client.loop().scenes.replace(make<T>(arguments...)); };
}

// The start screen with half of the game loaded.
static void loadHalf(Client& client)
{
    client.loop().scenes.replace(make<StartScene>([] {}));
    client.pass(0.1);
    static std::unique_ptr<Loader> loader;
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

// On the way to a scene, with the server slow to answer.
static void loadScene(Client& client, const char* type)
{
    ResourceTable table;
    table.image = std::vector<std::string>(6, "ui/soul.png");
    table.api = {[](const auto&) {}};
    table.plist = std::vector<std::string>(3, "ui/common");
    client.loop().scenes.replace(LoadResourceScene::create(type, std::move(table), [] {}));
}

// As a player who is new here.
static void createHero(Client& client)
{
    app.GameSession->setServerID(1);
    client.loop().scenes.replace(make<MenuCharacterSelection>());
}

static std::vector<ScreenPath> ownScenes()
{
    using Phone = CellphoneRegisterOrBind::Mode;
    return {
        {"Sampler", alone<Sampler>()},
        {"SamplerTexts", alone<Sampler>(2)},
        {"SamplerDrawing", alone<Sampler>(3)},
        {"SamplerShared", alone<Sampler>(4), 1.5},
        {"Roster", alone<Roster>(Roster::Page::heroes)},
        {"RosterMonsters", alone<Roster>(Roster::Page::monsters)},
        {"RosterBosses", alone<Roster>(Roster::Page::bosses)},
        {"RosterCompanions", alone<Roster>(Roster::Page::companions)},
        {"StartScene", scene<StartScene>([] {})},
        {"StartSceneUpdating", updateResources},
        {"StartSceneLoading", loadHalf},
        {"MenuLogin", scene<MenuLogin>()},
        {"LoginConfirm",
         [](Client& client) {
             AccountUserDefaults::setAccount("moonlight_88", "pillows");
             client.loop().scenes.replace(make<LoginConfirm>());
         }},
        {"Register", scene<Register>()},
        {"BindAccount",
         [](Client& client) {
             AccountUserDefaults::setAccount("guest_5e1f0c77ab", "");
             client.loop().scenes.replace(make<BindAccount>());
         }},
        {"CellphoneRegister", scene<CellphoneRegisterOrBind>(Phone::registration, "")},
        {"ChangePassword", scene<ChangePassword>("13812345678")},
        {"StartGame",
         [](Client& client) {
             AccountUserDefaults::setServer(1, "云上书院");
             client.loop().scenes.replace(make<StartGame>());
         }},
        {"ServerList",
         [](Client& client) {
             client.loop().scenes.replace(make<ServerList>());
             client.pass(0.5);
             client.tap(client.get<Widget>("Panel_server_list").get("Label_server_2"));
         }},
        {"MenuCharacterSelection", createHero, 0.8},
        {"LoadResourceScene", [](Client& client) { loadScene(client, Consts::SceneType::Battle); }},
        {"LoadResourceSceneCity",
         [](Client& client) { loadScene(client, Consts::SceneType::Main); }},
        {"MainScene",
         [](Client& client) {
             client.loop().scenes.replace(make<MenuLogin>());
             client.pass(0.1);
             client.enterCity();
         }},
    };
}

const std::vector<ScreenPath>& screenPaths()
{
    static const auto paths = [] {
        std::vector<ScreenPath> all = ownScenes();
        std::ranges::move(boxPaths(), std::back_inserter(all));
        std::ranges::move(effectPaths(), std::back_inserter(all));
        std::ranges::move(battlePaths(), std::back_inserter(all));
        return all;
    }();
    return paths;
}

// A name stands for every screen whose own begins with it.
static bool meant(const ScreenPath& path, const std::vector<std::string>& names)
{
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
        const int before = failures();
        guard([&] {
            path.open(client);
            client.pass(path.settle);
            display.save(client.scene(), folder / (path.name + ".png"));
        });
        const bool failed = failures() > before;
        missed += failed;
        std::printf("%s%s\n", path.name.c_str(), failed ? ": failed" : "");
    }
    return missed;
}
