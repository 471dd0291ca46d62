/*
 * Runs a battle scene frame by frame until its stage has an outcome, and gets the player into such
 * battles. One constructor puts up a scene for a given stage itself; the other waits for one that
 * the meet functions have set going through the server. Those functions send a request, let time
 * pass for the reply, and start the fight from what came back. A Fight made afterwards takes up
 * the scene.
 */
#include "rehearsal/Fight.hpp"

#include "HeavenGate.pb.h"
#include "WorldBoss.pb.h"
#include "engine/Guard.hpp"
#include "game/App.hpp"
#include "game/arena/ArenaRequests.hpp"
#include "game/arena/PvpManager.hpp"
#include "game/arena/arenaPlayer.hpp"
#include "game/battle/StartBattle.hpp"
#include "game/camp/CampRequests.hpp"
#include "game/common/Random.hpp"
#include "game/tower/HeavenRushTower.hpp"
#include "game/tower/TowerRequests.hpp"
#include "game/worldboss/WorldBoss.hpp"
#include "game/worldboss/WorldBossRequests.hpp"

#include <fmt/format.h>

Fight::Fight(Client& client, std::unique_ptr<Stage> stage, std::uint32_t seed) : _client(client)
{
    // Seeded before the scene is made, so that anything drawn while it is being built repeats as
    // well.
    Random::seed(seed);
    _scene = engine::make<BattleScene>(std::move(stage));
    client.loop().scenes.replace(_scene);
    client.pass(1 / 60.0);
    _scene->start();
}

Fight::Fight(Client& client, std::uint32_t seed) : _client(client)
{
    client.passUntilScene("BattleScene");
    Random::seed(seed);
    auto& running = dynamic_cast<BattleScene&>(client.scene());
    // Shares no ownership: the pointer is built on an empty shared_ptr, so letting go of it
    // deletes nothing.
    _scene = {std::shared_ptr<void>(), &running}; // the stack of scenes keeps it
}

Outcome Fight::play()
{
    // Measured on the scene's own clock, not on the machine's.
    constexpr double patience = 1800;
    while (!_scene->outcome()) {
        if (_scene->time() > patience)
            throw engine::Error(
                fmt::format("section {} never ends", _scene->getStage().section().getID()));
        pass(1 / 60.0);
    }
    return *_scene->outcome();
}

void meetOpponent(Client& client)
{
    PublicApi::sendPlayersInfo({});
    client.pass(0.5);
    const arenaPlayer& lobby = app.GameSession->getArenaPlayers();
    app.PvpManager->startFight(lobby.players.front(), lobby.currentPlayer);
}

void meetOnTower(Client& client, std::size_t opponent)
{
    PublicApi::getTowerRankList({});
    PublicApi::matchTower(0, {});
    // The reply has to be here before the next lines read the records; an opponent beyond the list
    // makes at() throw.
    client.pass(0.5);
    const HeavenRushTower& ladder = towerRecords();
    app.PvpManager->startTowerFight(ladder.player_info, ladder.defenders_info.data.at(opponent));
}

void meetCamp(Client& client, bool defends)
{
    auto& camp = *client.player().mutable_camp();
    camp.set_side(1);
    camp.mutable_today()->set_defends(defends);
    const auto start = [](const pb::HeavenGateFightPrepareResponse& reply) {
        app.PvpManager->startCampFight(reply);
    };
    // The fight starts from within the reply, so the caller has to let time pass.
    PublicApi::prepareCampFight({engine::forever, start});
}

void waitForWorldBoss(Client& client)
{
    // A boss who is here already is waited out first. With 300 left until he closes, the clock
    // moves on by 300 and the loop asks again; then it moves on by the countdown to his opening,
    // and the loop ends.
    for (bool here = true; here;) {
        int left = 0;
        const auto take = [&](const pb::WorldBossListResponse& reply) {
            const pb::WorldBossPB& boss = reply.boss_list(0);
            here = boss.open_countdown() == 0;
            left = here ? boss.close_countdown() : boss.open_countdown();
        };
        PublicApi::getWorldBossInfo({engine::forever, take});
        client.pass(0.5);
        client.clock().advance(left);
        client.pass(1); // so long an absence leads through the city again
        client.passUntilScene("MainScene");
    }
}

void meetWorldBoss(Client& client)
{
    waitForWorldBoss(client);
    client.tap(client.open<WorldBoss>().get("btn_challange_1"));
}
