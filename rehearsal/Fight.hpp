#pragma once

#include "game/battle/BattleScene.hpp"
#include "rehearsal/Client.hpp"

#include <cstdint>

// A whole fight without anybody looking, as fast as the machine can. The same seed gives the same
// fight, blow by blow.
class Fight
{
public:
    // The player who is logged in goes with his line-up.
    Fight(Client& client, std::unique_ptr<Stage> stage, std::uint32_t seed = 1);
    // One that the server was asked for, from when it is on the screen until it is left.
    explicit Fight(Client& client, std::uint32_t seed = 1);

    BattleScene& scene() const { return *_scene; }
    RoleSprite& hero() const { return *_scene->getHero(); }
    // Frames of 1/60 s.
    void pass(double seconds) { _client.pass(seconds); }
    // Until it is decided. Throws if it never is.
    Outcome play();

private:
    Client& _client;
    std::shared_ptr<BattleScene> _scene;
};

// Challenges the first whom the arena offers.
void meetOpponent(Client& client);
// Challenges one of the three whom the tower offers; the last is the strongest.
void meetOnTower(Client& client, std::size_t opponent = 0);
// Joins the battle of the camps, to attack or to defend.
void meetCamp(Client& client, bool defends = false);
// Waits in the city until the world's boss comes the next time.
void waitForWorldBoss(Client& client);
// The same, and sets out against him.
void meetWorldBoss(Client& client);
