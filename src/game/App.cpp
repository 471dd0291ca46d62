/*
 * Puts the game's shared services together, connects them by callbacks and takes them down again.
 * `build` itself creates nothing: it returns a list of steps, and each service exists only once
 * its step has run. The steps share the members of the one `app` object, so they must run in the
 * order of the list. Later steps join what earlier ones made: server replies flow into the
 * session, and the session's news into the campaign, the arena and the marquee.
 */
#include "game/App.hpp"

#include "QuestRecords.pb.h"
#include "engine/Loop.hpp"
#include "game/IdleWatch.hpp"
#include "game/account/LocalConfig.hpp"
#include "game/arena/PvpManager.hpp"
#include "game/arena/arenaPlayer.hpp"
#include "game/bulletin/BulletinManager.hpp"
#include "game/campaign/PveManager.hpp"
#include "game/city/CityScene.hpp"
#include "game/city/MainScene.hpp"
#include "game/common/Build.hpp"
#include "game/guide/Guides.hpp"
#include "game/pieces/Effect.hpp"
#include "game/player/FileManager.hpp"
#include "game/player/GameData.hpp"
#include "game/player/PlayerEquipManage.hpp"
#include "game/player/PlayerInfo.hpp"
#include "game/player/PlayerItemManager.hpp"
#include "game/player/PlayerSkillManage.hpp"
#include "game/player/PlayerStageManager.hpp"
#include "game/player/SkillManager.hpp"
#include "game/player/SlaveManager.hpp"
#include "game/player/StarManager.hpp"
#include "game/quest/QuestRequests.hpp"
#include "game/scenes/AssetManager.hpp"
#include "game/scenes/SceneManager.hpp"
#include "game/shop/RechargeRequests.hpp"
#include "game/tower/HeavenRushTower.hpp"
#include "game/tutorial/BattleGuideManager.hpp"
#include "rules/Bulletins.hpp"

// Its service pointers are null until the steps of `build` have run, and accessors such as
// `player()` dereference them unchecked.
App app;

// Defined here and not in the header, where most of the service types are only declared:
// `unique_ptr` needs the whole type to delete it.
App::App() = default;
App::~App() = default;

std::vector<App::Step> App::build()
{
    return {
        {"the build's switches",
         [this] {
             // Plain values that depend on no service, so they can be set before everything else.
             PlatformType = build::platformType;
             NowHandGuide = build::newPlayerGuide;
             isCanFunFuide = build::featureGuides;
             MapEditor = RoleEditor = false;
         }},
        {"the saved troupes", [this] { fileManager = std::make_unique<FileManager>(); }},
        {"the settings of this device",
         [this] { LocalConfig = std::make_unique<::LocalConfig>(); }},
        {"the rules of the game",
         [this] {
             // Inside `App` the members hide the types of the same name, hence the leading `::`.
             GameData = std::make_unique<::GameData>();
             SlaveManager = std::make_unique<::SlaveManager>();
             PlayerItemManager = std::make_unique<::PlayerItemManager>();
             PlayerEquipManager = std::make_unique<PlayerEquipManage>();
             PlayerSkillManager = std::make_unique<PlayerSkillManage>();
             PlayerStageManager = std::make_unique<::PlayerStageManager>();
         }},
        {"the session", [this] { GameSession = std::make_unique<::GameSession>(); }},
        {"the campaign", [this] { PlayerStageManager->init(GameSession->getChapterData()); }},
        {"the line to the server",
         [this] {
             // `server` is read when this step runs, so a change made after `build()` has returned
             // but before this step still counts.
             Proto = std::make_unique<::Proto>(Proto::Mode::game, server);
             Proto->onPlayerInfo = [this](const pb::PlayerInfo& player) {
                 // Runs whenever player information arrives, not just the first time; the lines
                 // below therefore have to cope with records that are already filled.
                 GameSession->getPlayerInfo().setPlayerInfo(player);
                 // What was under way before this log-in is never answered. Souls that it used up
                 // would stay, and runes where they were: a list says nothing of what is gone.
                 GameSession->getStarManager().clearDebriLists();
                 GameSession->getPlayerInfo().clearGoddesses();
                 // Whom he can fight on the tower may have changed as well.
                 towerRecords().defenders_info = {};
                 // Both are raised again here, so a false left from before the log-in does not
                 // outlast it.
                 GameSession->getStarManager().setCanUpStar(true);
                 GameSession->getSkillManager().setCanSkillUnlock(true);
             };
             Proto->onReport = [this](const api::Operation& operation, const std::string& report) {
                 // Kept under the player's id together with the operation's path, until
                 // `onReportSettled` hands back the same text to have it removed.
                 LocalConfig->keepReport(GameSession->getPlayerID(),
                                         {std::string(operation.path), report});
             };
             Proto->onReportSettled = [this](const std::string& report) {
                 LocalConfig->removeReport(report);
             };
         }},
        {"what the screens share",
         [this] {
             // Connected only now because `LocalConfig` is built long before the line to the
             // server.
             LocalConfig->setValidation([this](const Purchase& order, const std::string& receipt) {
                 PublicApi::sendToPurchaseValidate(order, receipt);
             });
             Effect = std::make_unique<::Effect>();
         }},
        {"the ways from scene to scene",
         [this] {
             PveManager = std::make_unique<::PveManager>();
             PvpManager = std::make_unique<::PvpManager>();
             // Receives functions, not a finished scene: the city is made when the second one is
             // called.
             SceneManager = std::make_unique<::SceneManager>(
                 MainScene::getResources, [] { return engine::make<CityScene>(); });
             AssetManager = std::make_unique<::AssetManager>();
             BattleGuideManager = std::make_unique<::BattleGuideManager>();
         }},
        {"the marquee",
         [this] {
             BulletinManager = std::make_unique<::BulletinManager>();
             // Has to follow the steps that build the session, the campaign and the marquee, since
             // its callbacks use all three. Whatever the session announces before this point
             // reaches none of them.
             connectRecords();
         }},
        {"the watch over a player who is away",
         [this] { IdleWatch = std::make_unique<::IdleWatch>(); }},
        {"the shop's doors", [this] { canRecharge = build::canRecharge; }},
    };
}

void App::connectRecords()
{
    // The callbacks hold `this` and look a service up when they are called, so they do not keep
    // pointers of their own to any service.
    GameSession->levelRisen = [this](int level) { celebrateLevel(level); };
    GameSession->playerCame = [this] {
        const PlayerInfo& player = GameSession->getPlayerInfo();
        takeTutorialStep(player.tutorialStep);
        for (const int guide : player.guideRecord) setGuideSeen(guide);
    };
    GameSession->chaptersCame = [this](const pb::PlayerChapterPB& chapters) {
        PveManager->loadChapterData(chapters);
    };
    GameSession->triesWon = [this](int scene, int num) {
        // Tries won for any scene other than these two are ignored here. Those of the arena are
        // added straight to the record, those of `Hell` through the manager.
        if (scene == Consts::BagItemScene::Arena) GameSession->getArenaPlayers().remainTimes += num;
        if (scene == Consts::BagItemScene::Hell) PveManager->addChallengeTimes(num);
    };
}

// A new level may bring new quests of the day, and some are worth telling everybody.
void App::celebrateLevel(int level)
{
    // The highest level is left out: at `MaxLevel` itself no list is requested, while the bulletin
    // below is still offered.
    if (level >= Consts::LevelToOpenSystem::daily_quest && level < Consts::MaxLevel)
        PublicApi::Send_Quest_List(pb::DefineQuestItem::TYPE_DAILY);
    pb::ParametersPB parameters;
    parameters.set_nickname(GameSession->getPlayerInfo().nickname);
    parameters.set_level(level);
    BulletinManager->addIfReached(bulletin::levelReached, level, parameters);
}

// The exact reverse of the order in `build`, so a service that is being destroyed can still reach
// those it was built upon. Leaving it to the destructor would not do the same, because the members
// are declared in a different order. A new service needs its line here at the mirrored place.
void App::clear()
{
    forgetGuides();
    IdleWatch.reset();
    BulletinManager.reset();
    BattleGuideManager.reset();
    AssetManager.reset();
    SceneManager.reset();
    PvpManager.reset();
    PveManager.reset();
    Effect.reset();
    // Goes before the session and `LocalConfig`, because its callbacks use both.
    Proto.reset();
    GameSession.reset();
    PlayerStageManager.reset();
    PlayerSkillManager.reset();
    PlayerEquipManager.reset();
    PlayerItemManager.reset();
    SlaveManager.reset();
    GameData.reset();
    LocalConfig.reset();
    fileManager.reset();
}

double App::time() const
{
    return engine::loop().clock().now();
}
