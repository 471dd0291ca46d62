/*
 * Starts fights through the game's own managers and meeting helpers and waits until the battle
 * scene has come. The shared part enters the city, sets the line-up and calls the given beginning;
 * the seconds are counted from the battle on. The beginnings are plain function pointers, so
 * whatever varies sits in a template argument or in a small lambda.
 */
#include "game/App.hpp"
#include "game/campaign/PveManager.hpp"
#include "game/player/FormationData.hpp"
#include "game/player/GameData.hpp"
#include "game/player/LineUp.hpp"
#include "rehearsal/Fight.hpp"
#include "rehearsal/screens/Features.hpp"

// Fights that the server was asked for, so that their ends count.
static ScreenPath fight(const char* name, void (*begin)(Client&), double seconds)
{
    return {name,
            [begin](Client& client) {
                client.enterCity(player()
                                     .withLevel(35)
                                     .withClothes(15)
                                     .withDiamonds(500)
                                     .withStage(10118)
                                     .withLineUp({1003, 1005}, 9001));
                // The normal formation is copied to the campaign's line-up before the fight
                // begins, since a beginning such as startFight is given only a section.
                app.GameSession->setPVEFightCards(
                    app.GameSession->getFormationData().getNormalFormation());
                begin(client);
                client.passUntilScene("BattleScene");
            },
            seconds};
}

// The section is a template argument because a function pointer cannot carry a value with it.
template <int section>
static void enterStage(Client&)
{
    app.PveManager->startFight(section);
}

static void enterHell(Client&)
{
    // The road is made from the first floor in the game's data, so there must be at least one
    // floor. It is worked out while the path runs, not when the list is built.
    const int road = define::Section::hellId(app.GameData->floors.begin()->second.floor_id, 1);
    app.PveManager->startHellFight(road, {.pet_id = 9001, .slave_type = {{1003, 1}, {1005, 2}}});
}

std::vector<ScreenPath> fightScreens()
{
    // The lambdas call helpers that take more than a client, as a pointer to such a function would
    // not fit. The defence and the called camp fight begin alike and differ only in time, 20
    // seconds against 1.
    return {
        fight("FightStory", enterStage<10101>, 1),
        fight("FightStage", enterStage<10109>, 10),
        fight("FightBoss", enterStage<10119>, 10),
        fight("FightHell", enterHell, 10),
        fight("FightMoon", enterStage<Consts::moon_section_id>, 10),
        fight("FightDuel", meetOpponent, 10),
        fight("FightWorldBoss", meetWorldBoss, 10),
        fight(
            "FightCamp", [](Client& client) { meetCamp(client); }, 20),
        fight(
            "FightCampDefence", [](Client& client) { meetCamp(client, true); }, 20),
        fight(
            "FightCampCalled", [](Client& client) { meetCamp(client, true); }, 1),
        fight(
            "FightTower", [](Client& client) { meetOnTower(client); }, 20),
    };
}
