#include "game/city/MainScene.hpp"

#include "engine/Armature.hpp"
#include "engine/Label.hpp"
#include "engine/Loop.hpp"
#include "engine/Sprite.hpp"
#include "game/App.hpp"
#include "game/player/PlayerInfo.hpp"
#include "game/player/SlaveManager.hpp"
#include "game/quest/QuestManager.hpp"

#include <fmt/format.h>

#include <algorithm>

using namespace engine;

static constexpr const char* mapSheet = "scene/main/china/chinaScene.plist";
static constexpr int mapCells = 4; // across and down
static constexpr Size mapSize{2217, 1245};
static constexpr Vec2 gate{1040, 600}; // where the hero arrives, on the map
static constexpr float nameHeight = 128;

// Without the endings of its files.
static std::string heroFiles()
{
    const std::string model = app.SlaveManager->getHeroModelID();
    return "hero/" + model + "/hero_" + model;
}

ResourceTable MainScene::getResources()
{
    ResourceTable table;
    table.image = {"scene/main/china/chinaScene.jpg"};
    const std::string hero = heroFiles();
    table.armature = {{hero + "_main1.png", hero + "_main1.plist", hero + ".ExportJson"}};
    // The city can't do without these: what is refused is asked for again.
    const auto agreedOnly = [](auto done) {
        return engine::Then<bool>{forever, [done](bool agreed) {
                                      if (agreed) done();
                                  }};
    };
    table.api = {
        [agreedOnly](auto done) { app.PublicApi->Send_Player_Info_Player(agreedOnly(done)); },
        [agreedOnly](auto done) { app.PublicApi->Send_Player_Info_Bag(agreedOnly(done)); },
        [agreedOnly](auto done) { app.PublicApi->Send_Player_Info_Chapter(agreedOnly(done)); },
        [](auto done) {
            app.PublicApi->Send_Quest_List(1, {forever, [done](bool) { done(); }});
        },
    };
    return table;
}

static void addGround(Node& map)
{
    loop().pictures.loadSheet(mapSheet);
    for (int i = 0; i < mapCells * mapCells; ++i) {
        const Picture cell = loop().pictures.frame(fmt::format("china_town_{:02}.png", i + 1));
        auto& sprite = map.add(make<Sprite>(cell));
        sprite.setAnchor({});
        sprite.setPosition(static_cast<float>(i % mapCells) * cell.size().width,
                           static_cast<float>(mapCells - 1 - i / mapCells) * cell.size().height);
    }
}

MainScene::MainScene()
{
    setSize(design);
    app.GameSession->getQuest().setSceneID("changan");
    app.SlaveManager->setSlave();
    auto& map = add(make<Node>());
    addGround(map);
    // The hero stands in the middle, as far as the map reaches.
    const auto along = [](float middle, float view, float whole) {
        return -std::clamp(middle - view / 2, 0.f, whole - view);
    };
    map.setPosition(along(gate.x, design.width, mapSize.width),
                    along(gate.y, design.height, mapSize.height));
    addHero(map);
}

void MainScene::addHero(Node& map)
{
    loop().armatures.load(heroFiles() + ".ExportJson");
    auto& hero = map.add(make<Armature>("hero_" + app.SlaveManager->getHeroModelID()));
    hero.setPosition(gate);
    hero.play("idle");
    TextStyle style = loop().layouts.style("white");
    style.size = 24;
    style.outlineColor = Consts::OutlineColor;
    auto& name = hero.add(make<Label>(app.GameSession->getPlayerInfo().nickname, style));
    name.setPosition(0, nameHeight);
}
