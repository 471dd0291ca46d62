#include "game/battle/StartBattle.hpp"

#include "engine/Guard.hpp"
#include "engine/Loop.hpp"
#include "game/App.hpp"
#include "game/Huds.hpp"
#include "game/battle/BattleResources.hpp"
#include "game/battle/BattleScene.hpp"
#include "game/bulletin/BulletinManager.hpp"

using namespace engine;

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
    guard([&] { stage = makeStage(); });
    if (!stage) {
        app.PublicApi->setErrorNoticeMessage("这一关正在修路，暂时进不去");
        return then(false);
    }
    stage->ask({forever, [stage, then](bool agreed) {
                    then(agreed);
                    if (agreed) load(stage);
                }});
}
