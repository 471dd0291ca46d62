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
    // Out of a fight of the campaign, the player finds its map as he left it.
    using namespace Consts::BackToMainScene;
    if (app.GameSession->getEnterMainScentype() == MainScenEnterStage)
        afterFrames(1, [this] { openWay(*gameLayer, "UIStageSelect"); });
}

void CityScene::onExit()
{
    app.BulletinManager->bulletinCloseScene();
}

void CityScene::leftAlone()
{
    app.SceneManager->replaceByMain();
}
