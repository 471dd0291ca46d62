/*
 * Builds a BattleScene directly from a section number and puts it into the loop, without going
 * through the campaign's own start of a fight. Each path logs in, names the fighters, swaps the
 * scene and starts it; the paths differ in section and in how long the fight goes on.
 */
#include "game/App.hpp"
#include "game/battle/BattleScene.hpp"
#include "game/common/Random.hpp"
#include "game/player/LineUp.hpp"
#include "rehearsal/screens/Features.hpp"

// A player who has some heroes, and takes them along.
static void logIn(Client& client)
{
    client.enterCity(player().withLevel(12).withHero(1003, 1, 10).withHero(1004, 1, 10));
    app.GameSession->setPVEFightCards({.pet_id = {}, .slave_type = {{1003, 1}, {1004, 2}}});
}

// Some seconds into a fight.
static ScreenPath fight(const char* name, int section, double seconds)
{
    return {name,
            [section](Client& client) {
                logIn(client);
                // Seeded before the stage is built, so that chance starts from the same point in
                // each run.
                Random::seed(1);
                const auto scene = make<BattleScene>(std::make_unique<Stage>(section));
                client.loop().scenes.replace(scene);
                client.pass(0.1);
                scene->start();
            },
            seconds};
}

std::vector<ScreenPath> battleScreens()
{
    return {fight("BattleCalling", 10101, 0.4), fight("Battle", 10101, 25.7),
            fight("BattleArena", 40801, 3), fight("BattleFires", 10111, 3)};
}
