#include "game/battle/StartBattle.hpp"

#include "engine/Guard.hpp"
#include "engine/Loop.hpp"
#include "game/App.hpp"
#include "game/Huds.hpp"
#include "game/battle/BattleResources.hpp"
#include "game/battle/BattleScene.hpp"
#include "game/bulletin/BulletinManager.hpp"

#include <fmt/format.h>

#include <vector>

using namespace engine;

// A map that can't be read, or a place beyond its edge, has to be found before the player pays.
static void checkGround(const Stage& stage)
{
    const auto map = make<WalkMap>(stage.section().getMap());
    const Rect ground{0, 0, map->size().width, map->size().height};
    std::vector<define::Area> places{stage.plan().hero.location, stage.plan().enemy.location,
                                     stage.plan().heroBirth};
    for (const Wave& wave : stage.plan().waves)
        if (wave.location) places.push_back(*wave.location);
    for (const define::Area& place : places)
        if (!ground.contains(rectOf(place).middle()))
            throw Error(fmt::format("stage {}: {} is not on its map", stage.section().getID(),
                                    place.text()));
}

static void enter(const std::shared_ptr<Stage>& stage)
{
    const auto hud = huds().find(stage->hud());
    const auto scene =
        make<BattleScene>(stage, hud == huds().end() ? make<BattleHud>() : hud->second());
    loop().scenes.replace(scene);
    scene->start();
}

static void load(const std::shared_ptr<Stage>& stage)
{
    app.PublicApi->hiddenErrorNoticeMessage();
    app.BulletinManager->bulletinCloseScene();
    const auto loaded = [stage] { enter(stage); };
    loop().scenes.replace(
        LoadResourceScene::create(Consts::SceneType::Battle, battleResources(*stage), loaded));
}

void startBattle(const std::function<std::unique_ptr<Stage>()>& makeStage, Then<bool> then)
{
    std::shared_ptr<Stage> stage;
    guard([&] {
        std::shared_ptr<Stage> made = makeStage();
        checkGround(*made);
        stage = std::move(made);
    });
    if (!stage) {
        app.PublicApi->setErrorNoticeMessage("这一关正在修路，暂时进不去");
        return then(false);
    }
    stage->ask({forever, [stage, then](bool agreed) {
                    then(agreed);
                    if (agreed) load(stage);
                }});
}
