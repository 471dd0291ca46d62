/*
 * Hosts the city as the game's layer and settles what the player meets on arrival. Entering starts
 * the bulletin and the resending, takes up the tutorial if one is running, and then reads the
 * session's mark of where the player came from: it leads either to the map or to the city's music.
 * leftAlone() resets that mark and has the scene replaced.
 */
#include "game/city/CityScene.hpp"

#include "engine/Loop.hpp"
#include "game/App.hpp"
#include "game/Ways.hpp"
#include "game/account/LocalConfig.hpp"
#include "game/bulletin/BulletinManager.hpp"
#include "game/city/MainScene.hpp"
#include "game/common/Sounds.hpp"
#include "game/guide/Guides.hpp"
#include "game/player/PlayerInfo.hpp"
#include "game/scenes/SceneManager.hpp"
#include "mox/Mox.hpp"

// Two partners want to ask the player themselves whether he leaves.
static void askToLeave()
{
    using namespace Consts::PlatformType;
    if (loop().device != Device::android) return;
    // After Rilv's call the next line returns, because the type isn't Tumo. Tumo's takes five
    // strings whose order counts: the player's id, name and level, then the server's id and name.
    if (app.PlatformType == Rilv) mox().RData->exitGameRilv();
    if (app.PlatformType != Tumo) return;
    const PlayerInfo& player = app.GameSession->getPlayerInfo();
    const Settings& device = loop().settings;
    mox().RData->exitGameTumo({std::to_string(player.player_id), player.nickname,
                               std::to_string(player.level), device.text("serverid"),
                               device.text("servername")});
}

CityScene::CityScene() : GameScene("MainScene")
{
    city_ = &add(make<MainScene>());
    gameLayer = city_;
    loop().keys.listen({this, [](Key key) {
                            if (key == Key::back) askToLeave();
                        }});
}

void CityScene::onEnter()
{
    app.BulletinManager->starSendBulletin();
    app.LocalConfig->re_send_proto();
    if (isDoNowHand() && app.haveAroto) comeBackToTutorial();
    // Out of a fight of the campaign, the player finds its map again, or the stage that comes next.
    using namespace Consts::BackToMainScene;
    const Value from = app.GameSession->getEnterMainScentype();
    if (from == MainScenEnterStage || from == NextSection)
        afterFrames(1, [this] { openWay(*gameLayer, doors::map); }); // which has music of its own
    else
        playCityMusic();
}

void CityScene::onExit()
{
    app.BulletinManager->bulletinCloseScene();
}

void CityScene::leftAlone()
{
    // Reset before the replacement, because onEnter() reads the mark: a city entered with
    // NextSection still set would open the map again.
    app.GameSession->setEnterMainScentype(Consts::BackToMainScene::Back);
    app.SceneManager->replaceByMain();
}
