#pragma once

#include "game/common/Consts.hpp"
#include "game/player/PlayerStageManager.hpp"

#include <cstdint>
#include <optional>
#include <string>

namespace pb {
class ApiRequest;
}

// The one session: what the server knows this client by, the way to every record of the player, and
// what one scene tells the next about how it is entered. It sends nothing and owns no files; the
// replies of the server fill it.
class GameSession
{
public:
    GameSession();
    ~GameSession();

    // --- What every request carries, and two that only some name
    std::optional<std::string> _ticket;
    std::optional<std::string> _access_token;
    std::optional<std::int64_t> _user_id;
    std::optional<int> _server_id;
    int _s = 1;
    int _snid = 1; // the way the player logged in

    void buildApiRequest(pb::ApiRequest& header) const;
    // Forgets the log-in. The player's records stay until the next one fills them.
    void clear();

    void setServerID(int id) { _server_id = id; }
    std::optional<int> getServerID() const { return _server_id; }
    std::string getTicket() const { return _ticket.value_or(""); }
    std::string getAccessToken() const { return _access_token.value_or(""); }

    // --- How the next scene is entered
    void setEnterMainScentype(Consts::BackToMainScene::Value type) { enterMainScentype = type; }
    Consts::BackToMainScene::Value getEnterMainScentype() const { return enterMainScentype; }
    void setNextSectionId(int id) { nextSectionId = id; }
    std::optional<int> getNextSectionId() const { return nextSectionId; }
    void setStagePlayMode(Consts::StagePlayStyle::Value mode) { StagePlayMode = mode; }
    std::optional<Consts::StagePlayStyle::Value> getStagePlayMode() const { return StagePlayMode; }
    void setPVEEnterStageType(Consts::PVEEnterStageType::Value type) { PVEEnterStageType = type; }
    std::optional<Consts::PVEEnterStageType::Value> getPVEEnterStageType() const
    {
        return PVEEnterStageType;
    }
    // The player's level when the player or the hell chapters were last loaded.
    void setLastHeroLevel(int level) { lastHeroLevel = level; }
    std::optional<int> getLastHeroLevel() const { return lastHeroLevel; }
    void setPvpResetTime(int seconds) { PvpTimeCount = seconds; }
    int getPvpResetTime() const { return PvpTimeCount; }

    // --- The toasts that are shown
    void addErrorCounter() { ++errorCounter; }
    void delErrorCounter() { --errorCounter; }
    int getErrorCounter() const { return errorCounter; }
    void setNowErrorMessage(std::string text) { errorMessage = std::move(text); }
    const std::string& getNowErrorMessage() const { return errorMessage; }

    // --- The campaign with the player's progress. Kept for the run; replies fill it.
    ChapterData& getChapterData() { return chapterData; }

private:
    Consts::BackToMainScene::Value enterMainScentype = Consts::BackToMainScene::Back;
    std::optional<int> nextSectionId;
    std::optional<Consts::StagePlayStyle::Value> StagePlayMode;
    std::optional<Consts::PVEEnterStageType::Value> PVEEnterStageType;
    std::optional<int> lastHeroLevel;
    int PvpTimeCount = 0;
    int errorCounter = 0;
    std::string errorMessage;
    ChapterData chapterData;
};
