#include "game/city/CityScene.hpp"

#include "game/App.hpp"
#include "game/Ways.hpp"
#include "game/boot/LocalConfig.hpp"
#include "game/bulletin/BulletinManager.hpp"
#include "game/city/MainScene.hpp"
#include "game/common/Sounds.hpp"
#include "game/scenes/SceneManager.hpp"

static constexpr const char* music = "audio/battle_zhucheng.mp3";

CityScene::CityScene() : GameScene("MainScene")
{
    gameLayer = &add(make<MainScene>());
}

void CityScene::onEnter()
{
    playMusic(music, true);
    app.BulletinManager->starSendBulletin();
    app.LocalConfig->re_send_proto();
    // Out of a fight of the campaign, the player finds its map again, or the stage that comes next.
    using namespace Consts::BackToMainScene;
    const Value from = app.GameSession->getEnterMainScentype();
    if (from == MainScenEnterStage || from == NextSection)
        afterFrames(1, [this] { openWay(*gameLayer, "UIStageSelect"); });
}

void CityScene::onExit()
{
    app.BulletinManager->bulletinCloseScene();
}

void CityScene::leftAlone()
{
    app.GameSession->setEnterMainScentype(Consts::BackToMainScene::Back);
    app.SceneManager->replaceByMain();
}
