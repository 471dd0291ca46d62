/*
 * Keeps the log-in, the player's records, the offset to the server's clock and what one scene
 * leaves for the next. A role enters through beginRole, which empties the records if they were
 * filled for another one. The lookups read from those records, and the pets of coming fights are
 * kept as ids in next and looked up on demand. emptyRecords resets next as well, so no choice made
 * for one role reaches another.
 */
#include "game/GameSession.hpp"

#include "ApiRecords.pb.h"
#include "game/App.hpp"
#include "game/arena/arenaBattleStart.hpp"
#include "game/arena/arenaPlayer.hpp"
#include "game/arena/arenaRanklists.hpp"
#include "game/arena/scoreItem.hpp"
#include "game/campaign/PveManager.hpp"
#include "game/guide/Guides.hpp"
#include "game/player/Bags.hpp"
#include "game/player/FormationData.hpp"
#include "game/player/GameData.hpp"
#include "game/player/Lottery.hpp"
#include "game/player/PetInfo.hpp"
#include "game/player/PlayerInfo.hpp"
#include "game/player/SkillManager.hpp"
#include "game/player/SlaveManager.hpp"
#include "game/player/StarManager.hpp"
#include "game/player/Troupe.hpp"
#include "game/quest/QuestManager.hpp"
#include "game/shop/diamondRecharge.hpp"
#include "game/shop/shopMain.hpp"
#include "game/tower/HeavenRushTower.hpp"

#include <algorithm>

GameSession::GameSession()
    : _playerInfo_(std::make_unique<PlayerInfo>()),
      _skillManager(std::make_unique<SkillManager>()),
      _starManager(std::make_unique<StarManager>()),
      _formationData(std::make_unique<FormationData>()),
      _slaveTroupe(std::make_unique<Troupe>()),
      _equipBag(std::make_unique<EquipBag>()),
      _itemBag(std::make_unique<ItemBag>()),
      _skillBag(std::make_unique<SkillBag>()),
      _cardBag(std::make_unique<cardBag>()),
      _petInfo(std::make_unique<PetInfo>()),
      _lottery(std::make_unique<Lottery>()),
      _quest(std::make_unique<QuestManager>()),
      _arenaPlayer(std::make_unique<arenaPlayer>()),
      _arenaRankLists(std::make_unique<arenaRanklists>()),
      _arenaBattleStart(std::make_unique<arenaBattleStart>()),
      _scoreItem(std::make_unique<scoreItem>()),
      _shopMain(std::make_unique<shopMain>()),
      _diamondRecharge(std::make_unique<diamondRecharge>())
{
    _slaveTroupe->loadFromFile();
}

// Defaulted here because the header only declares most of the record types, and unique_ptr needs
// them complete to delete them.
GameSession::~GameSession() = default;

void GameSession::beginRole(std::int64_t player)
{
    // Zero means that nothing was filled yet. The server counts too: player 7 on server 2 is not
    // player 7 on server 1. _server_id must therefore be set before this is called.
    if (filledPlayer && (filledPlayer != player || filledServer != _server_id)) emptyRecords();
    filledPlayer = player;
    filledServer = _server_id;
}

void GameSession::setServerTime(std::int64_t now, std::optional<int> zone)
{
    // Only the difference is kept. Told 1000 when app.time() is 400.5, it stores 599.5, and at
    // 410.75 serverTime() gives 1010. A call without a zone also drops the one told before.
    serverAhead = static_cast<double>(now) - app.time();
    serverZone = zone;
}

std::int64_t GameSession::serverTime() const
{
    return static_cast<std::int64_t>(app.time() + serverAhead);
}

engine::Date GameSession::serverDate() const
{
    return serverZone ? engine::Clock::date(serverTime(), *serverZone)
                      : engine::Clock::date(serverTime());
}

std::int64_t GameSession::momentOf(const define::Date& date) const
{
    // Must choose the zone just as serverDate() does, or dates and moments would no longer match.
    if (serverZone) return date.at(*serverZone);
    return engine::Clock::time(
        {date.year, date.month, date.day, date.hour, date.minute, date.second});
}

void GameSession::emptyRecords()
{
    // In their places, since much holds on to them.
    *_playerInfo_ = {};
    *_skillManager = {};
    *_starManager = {};
    *_formationData = {};
    *_equipBag = {};
    *_itemBag = {};
    *_skillBag = {};
    *_cardBag = {};
    *_petInfo = {};
    *_lottery = {};
    *_quest = {};
    *_arenaPlayer = {};
    *_arenaRankLists = {};
    *_arenaBattleStart = {};
    *_scoreItem = {};
    *_shopMain = {};
    // Some of what belongs to a role lives outside this object, in the tower, the managers of app
    // and the guides, and has to be emptied along with the rest.
    towerRecords() = {};
    *_diamondRecharge = {};
    app.SlaveManager->cardList.clear();
    app.PlayerStageManager->init(chapterData);
    *app.PveManager = {};
    forgetGuides();
    next = {};
}

std::int64_t GameSession::getPlayerID() const
{
    return _playerInfo_->player_id;
}
CardInfo& GameSession::getMainRole() const
{
    return _playerInfo_->getMainCard();
}
int GameSession::getMainRoleID() const
{
    return getMainRole().getID();
}
int GameSession::getMainRoleIDLevel() const
{
    return getMainRole().level;
}
const std::map<int, CardInfo>& GameSession::getSlaves() const
{
    return _playerInfo_->getSlaveList();
}

int GameSession::getCurrentLevelMaxExp(int role, int level) const
{
    const define::Card* const row = app.GameData->cards.find(role);
    const auto* const levels = row ? app.GameData->upgrades.find(row->lead_type) : nullptr;
    if (!levels || levels->empty()) return 0;
    // With rows 1, 2 and 3 worth 100, 250 and 400, level 2 gives 250 and level 9 gives 400. An
    // unknown role or an empty table has already given 0.
    if (const int* const exp = levels->find(level)) return *exp;
    return std::prev(levels->end())->second;
}

void GameSession::setArenaDefensePower(int power)
{
    _arenaPlayer->defensePower = power;
}

void GameSession::arenaPlayersSortByRank(std::vector<arenaPlayerPB>& players)
{
    // Ranks 3, 1, 2 become 3, 2, 1; equal ranks keep their order.
    std::ranges::stable_sort(players, std::ranges::greater(), &arenaPlayerPB::rank);
}

void GameSession::setPVEFightCards(const LineUp& lineUp)
{
    next.PVEFightCards = lineUp.inOrder();
}

PlayerPetInfo* GameSession::getFightPet() const
{
    // Reads pet_id, which setFightPet writes. The similarly named next.fightPet belongs to
    // getMainPet.
    return next.pet_id ? _petInfo->getPet(*next.pet_id) : nullptr;
}

void GameSession::setPVEFightPet(const PlayerPetInfo* pet)
{
    next.fightPet.reset();
    if (pet) next.fightPet = pet->pet_id;
}

PlayerPetInfo* GameSession::getMainPet() const
{
    return next.fightPet ? _petInfo->getPet(*next.fightPet) : nullptr;
}

void GameSession::buildApiRequest(pb::ApiRequest& header) const
{
    header.set_v("0.00.01");
    header.set_s(_s);
    header.set_snid(_snid);
    if (const auto player = getPlayerID()) header.set_player_id(static_cast<int>(player));
    if (_ticket) header.set_ticket(*_ticket);
    if (_access_token) header.set_access_token(*_access_token);
}

// filledPlayer and filledServer stay, so that the next beginRole can still tell whose records
// these are.
void GameSession::clear()
{
    _ticket.reset();
    _access_token.reset();
    _server_id.reset();
    _snid = 1;
    _s = 1;
}
