#pragma once

#include "game/GameSession.hpp"
#include "game/common/Build.hpp"
#include "game/common/Consts.hpp"
#include "game/net/Proto.hpp"

#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <vector>

class AssetManager;
class BattleGuideManager;
class BulletinManager;
class Effect;
class FileManager;
class GameData;
class IdleWatch;
class LocalConfig;
class PlayerStageManager;
class PlayerEquipManage;
class PlayerItemManager;
class PlayerSkillManage;
class PveManager;
class PvpManager;
class SceneManager;
class SlaveManager;

// The one object through which every part of the client reaches the shared services, each under its
// own name, and the few switches and flags that belong to the whole game. The services are built
// when Play has been pressed and live until the game ends.
class App
{
public:
    App();
    ~App();

    // One thing to do before the game can start, small enough for a single frame.
    struct Step
    {
        std::string what;
        std::function<void()> run;
    };
    // Builds every service. The order counts: each step may use what those before it have built.
    std::vector<Step> build();
    // Takes everything down again, in the opposite order.
    void clear();

    // Seconds since 1970, with fractions.
    double time() const;

    std::unique_ptr<::FileManager> fileManager;
    std::unique_ptr<::LocalConfig> LocalConfig;
    std::unique_ptr<::GameData> GameData;
    std::unique_ptr<::PlayerStageManager> PlayerStageManager;
    std::unique_ptr<::SlaveManager> SlaveManager;
    std::unique_ptr<::PlayerItemManager> PlayerItemManager;
    std::unique_ptr<::PlayerEquipManage> PlayerEquipManager;
    std::unique_ptr<::PlayerSkillManage> PlayerSkillManager;
    std::unique_ptr<::GameSession> GameSession;
    std::unique_ptr<::Proto> Proto;
    std::unique_ptr<::PveManager> PveManager;
    std::unique_ptr<::PvpManager> PvpManager;
    std::unique_ptr<::SceneManager> SceneManager;
    std::unique_ptr<::AssetManager> AssetManager;
    std::unique_ptr<::Effect> Effect;
    std::unique_ptr<::BulletinManager> BulletinManager;
    std::unique_ptr<::BattleGuideManager> BattleGuideManager;
    std::unique_ptr<::IdleWatch> IdleWatch;

    // The records that are asked for most.
    PlayerInfo& player() const { return GameSession->getPlayerInfo(); }
    QuestManager& quests() const { return GameSession->getQuest(); }
    PetInfo& pets() const { return GameSession->getPetInfo(); }

    // --- What this build and this run are
    std::string server = build::serverUrl;
    Consts::PlatformType::Value PlatformType = Consts::PlatformType::OWN;
    bool NowHandGuide = false;  // the new player's guide is switched on
    bool isCanFunFuide = false; // and those of the features
    bool OnlineMode = true;
    bool canRecharge = false; // diamonds can be bought

    // --- What is going on
    bool isGuideBattle = false; // the scripted battle of a first start
    bool haveAroto = false;     // the city has greeted the player
    bool MapEditor = false;     // the client runs inside a designer's tool
    bool RoleEditor = false;

private:
    void connectRecords();
    void celebrateLevel(int level);
};

extern App app;
