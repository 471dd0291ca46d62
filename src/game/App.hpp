#pragma once

#include <memory>

class AssetManager;
class BulletinManager;
class Effect;
class FileManager;
class GameData;
class GameSession;
class LocalConfig;
class PlayerEquipManage;
class PlayerItemManager;
class PlayerSkillManage;
class PlayerStageManager;
class Proto;
class PublicApi;
class SceneManager;
class SlaveManager;

// The one object through which every part of the client reaches the shared services, each under its own
// name, and the few switches and flags that belong to the whole game. Services are built when Play is
// pressed, in the one order that build() states, and live until the game ends.
class App
{
public:
    App();
    ~App();

    // Takes everything down again, in the opposite order.
    void clear();

    // Seconds since 1970, with fractions.
    double time() const;

    std::unique_ptr<::FileManager> fileManager;
    std::unique_ptr<::LocalConfig> LocalConfig;
    std::unique_ptr<::GameData> GameData;
    std::unique_ptr<::SlaveManager> SlaveManager;
    std::unique_ptr<::PlayerItemManager> PlayerItemManager;
    std::unique_ptr<::PlayerEquipManage> PlayerEquipManager;
    std::unique_ptr<::PlayerSkillManage> PlayerSkillManager;
    std::unique_ptr<::PlayerStageManager> PlayerStageManager;
    std::unique_ptr<::GameSession> GameSession;
    std::unique_ptr<::Proto> Proto;
    std::unique_ptr<::PublicApi> PublicApi;
    std::unique_ptr<::SceneManager> SceneManager;
    std::unique_ptr<::AssetManager> AssetManager;
    std::unique_ptr<::BulletinManager> BulletinManager;
    std::unique_ptr<::Effect> Effect;
};

extern App app;
