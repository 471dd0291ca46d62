#include "game/App.hpp"

#include "engine/Loop.hpp"
#include "game/boot/Build.hpp"

App app;

std::vector<App::Step> App::build()
{
    return {
        {"the build's switches",
         [this] {
             PlatformType = build::platformType;
             NowHandGuide = build::newPlayerGuide;
             isCanFunFuide = build::featureGuides;
         }},
        {"the saved troupes", [this] { fileManager = std::make_unique<FileManager>(); }},
        {"the settings of this device",
         [this] { LocalConfig = std::make_unique<::LocalConfig>(); }},
        {"the session", [this] { GameSession = std::make_unique<::GameSession>(); }},
        {"the line to the server",
         [this] { Proto = std::make_unique<::Proto>(Proto::Mode::game); }},
        {"what the screens share", [this] { PublicApi = std::make_unique<::PublicApi>(); }},
        {"the shop's doors", [this] { canRecharge = build::canRecharge; }},
    };
}

void App::clear()
{
    PublicApi.reset();
    Proto.reset();
    GameSession.reset();
    LocalConfig.reset();
    fileManager.reset();
}

double App::time() const
{
    return engine::loop().clock().now();
}
