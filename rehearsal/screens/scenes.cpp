/*
 * Shows the loading scene on its way to the battle or the city, held before its end.
 */
#include "game/common/Consts.hpp"
#include "game/scenes/LoadResourceScene.hpp"
#include "rehearsal/screens/Features.hpp"

// On the way to a scene, with the server slow to answer.
static void loadScene(Client& client, const char* type)
{
    client.enterCity(player());
    ResourceTable table;
    table.image = std::vector<std::string>(6, "ui/soul.png");
    // The one request does nothing with what it is handed, so it never reports an answer.
    table.api = {[](const auto&) {}};
    // Repeating one name gives the loader several steps without needing as many files.
    table.plist = std::vector<std::string>(3, "ui/common");
    client.loop().scenes.replace(LoadResourceScene::create(type, std::move(table), [] {}));
}

std::vector<ScreenPath> loadingScreens()
{
    return {
        {"LoadResourceScene", [](Client& client) { loadScene(client, Consts::SceneType::Battle); }},
        {"LoadResourceSceneCity",
         [](Client& client) { loadScene(client, Consts::SceneType::Main); }},
    };
}
