#pragma once

#include "engine/Clock.hpp"
#include "engine/Then.hpp"
#include "game/common/Consts.hpp"
#include "game/common/TimeLeft.hpp"
#include "game/player/FightCard.hpp"
#include "game/player/PlayerStageManager.hpp"
#include "rules/definitions/Date.hpp"

#include <cstdint>
#include <functional>
#include <map>
#include <memory>
#include <optional>
#include <string>
#include <vector>

namespace pb {
class ApiRequest;
class PlayerChapterPB;
} // namespace pb
class CardInfo;
struct EquipBag;
class FormationData;
class ItemBag;
class Lottery;
class PetInfo;
class PlayerInfo;
class PlayerPetInfo;
class QuestManager;
struct SkillBag;
class SkillManager;
class StarManager;
class Troupe;
class arenaBattleStart;
class arenaPlayer;
class arenaPlayerPB;
class arenaRanklists;
class cardBag;
class diamondRecharge;
class scoreItem;
class shopMain;
struct LineUp;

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

    // The server's clock and calendar, as its replies tell them from time to time. What begins or
    // ends at a date does so by these, wherever the player is. A server that doesn't tell its zone,
    // in seconds ahead of universal time, is taken to be where the device is.
    void setServerTime(std::int64_t now, std::optional<int> zone = {});
    std::int64_t serverTime() const;
    engine::Date serverDate() const;
    std::int64_t momentOf(const define::Date& date) const;

    // --- The player's records. They live as long as the session, and are emptied when another role
    // enters.
    PlayerInfo& getPlayerInfo() const { return *_playerInfo_; }
    PlayerInfo& getPlayerInfo01() const { return *_playerInfo_; }
    SkillManager& getSkillManager() const { return *_skillManager; }
    StarManager& getStarManager() const { return *_starManager; }
    FormationData& getFormationData() const { return *_formationData; }
    Troupe& getTroupe() const { return *_slaveTroupe; }
    EquipBag& getEquipBag() const { return *_equipBag; }
    ItemBag& getItemBag() const { return *_itemBag; }
    SkillBag& getSkillBag() const { return *_skillBag; }
    cardBag& getcardBag() const { return *_cardBag; }
    PetInfo& getPetInfo() const { return *_petInfo; }
    Lottery& getLottery() const { return *_lottery; }
    QuestManager& getQuest() const { return *_quest; }
    arenaPlayer& getArenaPlayers() const { return *_arenaPlayer; }
    arenaRanklists& getArenaRanklists() const { return *_arenaRankLists; }
    arenaBattleStart& getArenaBattleStart() const { return *_arenaBattleStart; }
    scoreItem& getScoreItem() const { return *_scoreItem; }
    shopMain& getShopMain() const { return *_shopMain; }
    diamondRecharge& getDiamondGoodsGoodsInfo() const { return *_diamondRecharge; }

    // The records are about to be filled for this role. Those of an earlier one are forgotten
    // first.
    void beginRole(std::int64_t player);
    void emptyRecords();

    // --- What screens ask for most
    std::int64_t getPlayerID() const;
    CardInfo& getMainRole() const;
    int getMainRoleID() const;
    int getMainRoleIDLevel() const;
    const std::map<int, CardInfo>& getSlaves() const;
    // The experience that takes a role past a level; beyond the last, the last one's.
    int getCurrentLevelMaxExp(int role, int level) const;
    int getCurrentLevelMaxExp() const
    {
        return getCurrentLevelMaxExp(getMainRoleID(), getMainRoleIDLevel());
    }

    // How strong the line-up is that other players of the arena meet.
    void setArenaDefensePower(int power);
    // The best comes last.
    static void arenaPlayersSortByRank(std::vector<arenaPlayerPB>& players);

    // --- What the records tell those who stand above them. App connects them.
    // The main hero has reached a new level.
    std::function<void(int level)> levelRisen = [](int) {};
    // The whole record of the player has come.
    std::function<void()> playerCame = [] {};
    std::function<void(const pb::PlayerChapterPB&)> chaptersCame = [](const auto&) {};
    // An item has given more tries, in one of Consts::BagItemScene's.
    std::function<void(int scene, int num)> triesWon = [](int, int) {};

    // --- How the next scene is entered
    void setEnterMainScentype(Consts::BackToMainScene::Value type)
    {
        next.enterMainScentype = type;
    }
    Consts::BackToMainScene::Value getEnterMainScentype() const { return next.enterMainScentype; }
    void setNextSectionId(int id) { next.nextSectionId = id; }
    std::optional<int> getNextSectionId() const { return next.nextSectionId; }
    void setStagePlayMode(Consts::StagePlayStyle::Value mode) { next.StagePlayMode = mode; }
    std::optional<Consts::StagePlayStyle::Value> getStagePlayMode() const
    {
        return next.StagePlayMode;
    }
    void setPVEEnterStageType(Consts::PVEEnterStageType::Value type)
    {
        next.PVEEnterStageType = type;
    }
    std::optional<Consts::PVEEnterStageType::Value> getPVEEnterStageType() const
    {
        return next.PVEEnterStageType;
    }
    void setPvpResetTime(int seconds) { next.PvpTimeCount = seconds; }
    int getPvpResetTime() const { return next.PvpTimeCount; }

    // Who comes along: the heroes who go down into hell, the mercenaries of the campaign, the pet
    // of the next fight, and the campaign's pet.
    void setHellSaveList(HellCards cards) { next.totalCards = std::move(cards); }
    const HellCards& getHellSlaveList() const { return next.totalCards; }
    void setPVEFightCards(const LineUp& lineUp);
    const std::optional<std::vector<int>>& getPVEslaves() const { return next.PVEFightCards; }
    void setFightPet(std::optional<int> id) { next.pet_id = id; }
    PlayerPetInfo* getFightPet() const;
    void setPVEFightPet(const PlayerPetInfo* pet);
    PlayerPetInfo* getMainPet() const;

    // --- What requests share
    engine::Then<> troupListener;  // see PublicApi::setCallBack
    bool fetchesEquipment = false; // the bag is on its way already

    // --- The campaign with the player's progress. Kept for the run; replies fill it.
    ChapterData& getChapterData() { return chapterData; }

private:
    std::unique_ptr<PlayerInfo> _playerInfo_;
    std::unique_ptr<SkillManager> _skillManager;
    std::unique_ptr<StarManager> _starManager;
    std::unique_ptr<FormationData> _formationData;
    std::unique_ptr<Troupe> _slaveTroupe;
    std::unique_ptr<EquipBag> _equipBag;
    std::unique_ptr<ItemBag> _itemBag;
    std::unique_ptr<SkillBag> _skillBag;
    std::unique_ptr<cardBag> _cardBag;
    std::unique_ptr<PetInfo> _petInfo;
    std::unique_ptr<Lottery> _lottery;
    std::unique_ptr<QuestManager> _quest;
    std::unique_ptr<arenaPlayer> _arenaPlayer;
    std::unique_ptr<arenaRanklists> _arenaRankLists;
    std::unique_ptr<arenaBattleStart> _arenaBattleStart;
    std::unique_ptr<scoreItem> _scoreItem;
    std::unique_ptr<shopMain> _shopMain;
    std::unique_ptr<diamondRecharge> _diamondRecharge;
    double serverAhead = 0; // of the clock of this device, in seconds
    std::optional<int> serverZone;
    // Whose records these are. The log-in screens write the player's id before the reply comes.
    std::int64_t filledPlayer = 0;
    std::optional<int> filledServer;

    // What one scene tells the next.
    struct HandOver
    {
        Consts::BackToMainScene::Value enterMainScentype = Consts::BackToMainScene::Back;
        std::optional<int> nextSectionId;
        std::optional<Consts::StagePlayStyle::Value> StagePlayMode;
        std::optional<Consts::PVEEnterStageType::Value> PVEEnterStageType;
        TimeLeft PvpTimeCount;
        HellCards totalCards;
        std::optional<std::vector<int>> PVEFightCards;
        std::optional<int> pet_id;   // of the next fight
        std::optional<int> fightPet; // of the campaign
    };
    HandOver next;
    ChapterData chapterData;
};
