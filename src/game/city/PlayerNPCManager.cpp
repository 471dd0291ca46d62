/*
 * Keeps a small crowd of other players walking in the city. The first call for a newcomer finds no
 * players and asks the server for some; from then on the list is gone through in turn, round and
 * round. Each figure gets a time to leave on the city's clock, and a check every second takes away
 * those whose time is up. The list of walkers holds the roles that are moved each frame.
 */
#include "game/city/PlayerNPCManager.hpp"

#include "Player.pb.h"
#include "game/App.hpp"
#include "game/account/PlayerRequests.hpp"
#include "game/common/Random.hpp"
#include "game/overlay/Toasts.hpp"
#include "game/player/GameData.hpp"
#include "game/role/NameLabel.hpp"
#include "game/role/PetSprite.hpp"
#include "game/role/RoleSprite.hpp"
#include "game/role/WalkMap.hpp"

using namespace engine;

static constexpr double betweenComers = 5;
static constexpr Vec2 entrance{1368, 288};

PlayerNPCManager::PlayerNPCManager(GameLayer& city) : _city(city)
{
    everyFrame([this](double seconds) {
        for (const Walker& one : _walkers) one.role->update(seconds);
    });
    every(betweenComers, [this] {
        if (shown() && _walkers.size() < most) addNPC();
    });
    every(1, [this] { updateNPC(); });
    // This only sends the request, as the list is still empty; the reply brings the first walker.
    addNPC();
}

std::vector<std::shared_ptr<RoleSprite>> PlayerNPCManager::npcs() const
{
    std::vector<std::shared_ptr<RoleSprite>> roles;
    for (const Walker& one : _walkers) roles.push_back(one.role);
    return roles;
}

void PlayerNPCManager::addNPC()
{
    if (!playerData.empty()) {
        // The index only grows and the remainder wraps it: with 3 players, the fourth comer is the
        // first one again.
        const Player& player = playerData[idx++ % playerData.size()];
        const double life = 30 + Random::between(1, 30);
        _walkers.push_back({createPlayer(player), _city.time() + life});
        return;
    }
    // As long as the list is empty, each further call asks again, so a later reply replaces the
    // list instead of adding to it.
    PublicApi::getCityPlayer({this, [this](const pb::PlayerCityPlayerResponse& reply) {
                                  playerData.clear();
                                  for (const pb::PlayerInfo& one : reply.lists()) {
                                      const auto& hero = one.maincard().cardinfo();
                                      playerData.push_back(
                                          {one.nickname(),
                                           define::Card::id(hero.star(), hero.card_type()),
                                           one.normal_def_pet_id(), one.vip() > 0});
                                  }
                                  // A second reply may come when somebody walks already; then the
                                  // timer goes on bringing people at its own pace.
                                  if (!playerData.empty() && _walkers.empty()) addNPC();
                              }});
}

// Nobody vanishes in the middle of a walk.
void PlayerNPCManager::updateNPC()
{
    // Both must hold: the time is up and the figure stands idle. One still walking stays in the
    // list and is looked at again a second later.
    std::erase_if(_walkers, [this](const Walker& one) {
        if (_city.time() <= one.leaves || !one.role->getFSM().is(StateType::Idle)) return false;
        one.role->setGone();
        one.role->remove();
        return true;
    });
}

std::shared_ptr<RoleSprite> PlayerNPCManager::createPlayer(const Player& player)
{
    constexpr int princess = 10001; // for a hero whom this version doesn't know yet
    const define::Card* const hero = app.GameData->cards.find(player.hero);
    const define::Card& figure = hero ? *hero : app.GameData->cards.get(princess);
    const auto role = make<RoleSprite>(_city, RoleData(CardInfo::newByMonster(figure)),
                                       Consts::RoleType::Hero, Consts::AIType::PlayerNPC);
    role->setScale(figureScale);
    const auto step = [] { return static_cast<float>(32 * Random::between(1, 3)); };
    // Both axes get an offset of their own, so newcomers don't all start from one spot; the map
    // then picks a free place near it.
    const Vec2 place = entrance + Vec2{step(), step()};
    WalkMap& map = _city.getTileMap();
    role->setPosition(map.freePlaceNear(map.tileAt(place)));
    role->add(make<NameLabel>(player.nickname, player.vip ? NameLabel::vip : white))
        .standOver(*role);
    _city.field().add(role);

    const bool walksAlone = player.pet_id == 0 || player.pet_id == 9002 || player.pet_id == 9009;
    if (!walksAlone)
        _city.field().add(
            make<PetSprite>(app.GameData->pets.get(define::Pet::key(3, player.pet_id)), *role));
    return role;
}
