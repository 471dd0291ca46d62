#include "game/boot/Start.hpp"

#include "HotUpdate.pb.h"
#include "engine/Label.hpp"
#include "engine/Loop.hpp"
#include "game/App.hpp"
#include "game/boot/HotUpdate.hpp"
#include "game/boot/Loader.hpp"
#include "game/common/AccountUserDefaults.hpp"
#include "game/scenes/LoginScene.hpp"
#include "game/tutorial/BattleGuideManager.hpp"
#include "mox/Mox.hpp"
#include "rules/Api.hpp"

using namespace engine;

namespace {

// What only the start needs. It goes when the first scene comes.
struct Starting
{
    std::unique_ptr<Proto> proto;
    std::unique_ptr<HotUpdate> update;
    TimerHandle watch;
    std::unique_ptr<Loader> loader;
    bool isUpdated = false;
    bool isSecondTry = false; // after an update that couldn't be loaded
};
std::unique_ptr<Starting> starting;

void reportPress()
{
    const bool known = !AccountUserDefaults::username().empty();
    const char* const title = known ? "老玩家点击Play按钮" : "新玩家点击Play按钮";
    mox().RData->setNEvent(
        title, known ? "old_player_click_play_button" : "new_player_click_play_button", title);
}

// Where the percentage will be.
void say(const char* text)
{
    auto* const label = loop().scenes.current()->find<Label>("MainLayerLoadingPercentage");
    if (!label) return;
    label->setText(text);
    label->setVisible(true);
}

// The player sees that something goes on, also where the server takes its time.
void showWaiting()
{
    Node* const button = loop().scenes.current()->find("MainLayerPlayButton");
    if (button) button->setVisible(false);
    say("正在联系学院……");
}

void showLogin()
{
    app.isGuideBattle = false;
    loop().scenes.replace(createFirstScene());
}

// A first start begins with a battle, before the first log-in.
void showFirstScene()
{
    const auto begun = [](bool begins) {
        if (!begins) showLogin();
    };
    app.isGuideBattle = app.NowHandGuide && app.BattleGuideManager->isStartGuideBattle();
    if (app.isGuideBattle)
        app.BattleGuideManager->start({forever, begun});
    else
        showLogin();
    loop().post([] { starting.reset(); });
}

void askForUpdate();

// A damaged update must not keep the player out for ever, so it comes again, once.
void loadFailed()
{
    if (!starting->isUpdated) return;
    if (starting->isSecondTry) return say("更新的资源坏了，请过一会儿再启动游戏");
    loop().post([] {
        app.clear();
        HotUpdate::setAside();
        starting->isSecondTry = true;
        askForUpdate();
    });
}

void load()
{
    starting->watch.cancel();
    starting->isUpdated = starting->update->hasFiles();
    if (starting->isUpdated || starting->isSecondTry) {
        // The start screen was built before they could be found.
        loop().pictures.releaseAll();
        loop().layouts.releaseAll();
    }
    starting->update.reset();
    starting->proto.reset();
    starting->loader = std::make_unique<Loader>(app.build(), showFirstScene, loadFailed);
}

void takeUpdate(const pb::HotUpdateResponse& reply)
{
    // Whatever is still to be fetched waits for the next start.
    if (reply.response().result() != 1) return loop().post(load);
    say(""); // the update has texts of its own
    HotUpdate& update = *starting->update;
    // The new version counts only once the list of what belongs to it is safe.
    if (update.initFileList({reply.file_list().begin(), reply.file_list().end()}))
        update.setVersion(reply.resources_version());
    update.updateFiles();
    starting->watch = loop().timers.start(nullptr, 0, Tick([] {
                                              if (starting->update->isFinished()) load();
                                          }));
}

void askForUpdate()
{
    showWaiting();
    const std::string folder = loop().device == Device::windows ? "device_pc/" : "device_mobile/";
    starting->proto = std::make_unique<Proto>(Proto::Mode::update, app.server);
    starting->update =
        std::make_unique<HotUpdate>(*mox().Downloads, app.server + "/hotupdate/" + folder);
    auto request = starting->proto->buildRequest(api::HotUpdate);
    request.set_resources_version(starting->update->getVersion());
    starting->proto->send(api::HotUpdate, request, {forever, takeUpdate});
}

} // namespace

void pressPlay()
{
    if (starting) return;
    starting = std::make_unique<Starting>();
    reportPress();
    askForUpdate();
}

void showSecondWindow()
{
    loop().scenes.current()->find("MainLayerPlayButton")->setVisible(false);
    say("游戏已经在另一个窗口里打开了，请关掉这个窗口");
}

void restart()
{
    loop().scenes.popToRoot();
    app.GameSession->clear();
    showFirstScene();
}
