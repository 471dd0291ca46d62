/*
 * Reaches the camp screens through the city's own camp door. The common entry makes a player and
 * sets his side on the server before the door opens, and that side decides whether the selection
 * or the main screen is awaited. The other paths build on these: they change the server's data,
 * turn to a ranking or go on into the fight.
 */
#include "game/App.hpp"
#include "game/camp/HeavenGateCampSelection.hpp"
#include "game/camp/HeavenGateMain.hpp"
#include "rehearsal/Fight.hpp"
#include "rehearsal/screens/Features.hpp"
#include "server/Contest.hpp"

#include <array>

// Somebody of a level who has fought for his camp, or has yet to choose one.
static void enter(Client& client, int level, int camp)
{
    // Star and clothes follow from the level by whole division: level 23 gives star 2 and clothes
    // 11, level 40 gives 3 and 20.
    client.enterCity(player()
                         .withLevel(level)
                         .withStar(1 + level / 14)
                         .withClothes(level / 2)
                         .withDiamonds(500)
                         .withLineUp({1001, 1002, 1024, 1005}, 9001));
    client.player().mutable_camp()->set_side(camp);
    // The reference cast throws if the scene shown is not a GameScene, so the city has to be
    // entered first.
    openWay(*dynamic_cast<GameScene&>(client.scene()).gameLayer, doors::camp);
}

static void choose(Client& client)
{
    enter(client, 23, 0);
    client.awaitScreen<HeavenGateCampSelection>();
}

static void enterAsNewcomer(Client& client)
{
    enter(client, 23, 1);
    client.awaitScreen<HeavenGateMain>();
}

// Two fights later, and with the automatic start.
static void veteran(Client& client)
{
    enterAsNewcomer(client);
    auto& camp = *client.player().mutable_camp();
    // The records change on the server while the main screen is already open. It is therefore
    // closed and opened once more below, so that it is built with the new values.
    camp.mutable_today()->mutable_theirs()->set_gate(60'000);
    camp.mutable_today()->set_automatic(true);
    camp.set_ready(client.server().now() + 150);
    (*camp.mutable_damage()->mutable_scores())[server::dayOf(client.server().now()).running] =
        1'234'567;
    client.tap("Button_close");
    client.open<HeavenGateMain>();
}

// Both the way in and the tab are template arguments, so each combination is a plain function that
// fits the list. The page is an index into tabs and must be 0, 1 or 2.
template <auto open, int page>
static void turned(Client& client)
{
    static constexpr std::array tabs{"Image_fight_prepare", "Image_personal_ranking",
                                     "Image_guild_ranking"};
    open(client);
    client.tap(tabs[page]);
}

static void fightAtTheGate(Client& client)
{
    enter(client, 40, 1);
    client.awaitScreen<HeavenGateMain>();
    client.tap("Button_start_fight");
    client.passUntilScene("BattleScene");
}

std::vector<ScreenPath> campScreens()
{
    return {
        {"HeavenGateCampSelection", choose},
        {"HeavenGateMain", enterAsNewcomer},
        {"HeavenGateMainVeteran", veteran},
        {"HeavenGateRanking", turned<veteran, 1>},
        {"HeavenGateGuilds", turned<enterAsNewcomer, 2>},
        {"HeavenGateBattle", fightAtTheGate, 20},
    };
}
