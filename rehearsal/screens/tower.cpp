/*
 * Brings a client to the screens of the tower, mostly by writing the wanted state straight into
 * the client's copy of the player instead of playing for it. climb prepares somebody with a
 * history and begin somebody without one; climbTo adds taps to the former. The battle screens go
 * through meetOnTower instead, and finish shows a result without waiting for a real one.
 */
#include "rules/Tower.hpp"

#include "HeavenRushTower.pb.h"
#include "game/App.hpp"
#include "game/tower/HeavenRushTower.hpp"
#include "game/tower/HeavenRushTowerMain.hpp"
#include "game/tower/HeavenRushTowerMatch.hpp"
#include "game/tower/TowerRequests.hpp"
#include "rehearsal/Driver.hpp"
#include "rehearsal/screens/Features.hpp"

#include <array>

// The ladder as somebody sees it who has fought on it: three times, with every outcome.
static void climb(Client& client)
{
    client.enterCity(fairPlayer(40).withPet(9003, 2).withDiamonds(500).withVip(2));
    PublicApi::matchTower(0, {});
    // The offers have to be there before the loop below, which makes the history out of them;
    // without offers it would stay empty.
    client.pass(0.5);
    auto& tower = *client.player().mutable_tower();
    for (int i = 0; i < tower.offers_size(); ++i) {
        auto& fight = *tower.add_history();
        *fight.mutable_foe() = tower.offers(i);
        // The first offer becomes a fight with 14 points, the second one with -9, the third a draw
        // with 0. A fourth would make at() throw.
        fight.set_score(std::array{14, -9, 0}.at(static_cast<std::size_t>(i)));
    }
    tower.set_wins(1234);
    tower.set_losses(987);
    tower.set_streak(7);
    tower.set_honour(1280);
    tower.set_fights(2);
    client.open<HeavenRushTowerMain>();
    client.pass(0.5);
}

static auto climbTo(std::vector<const char*> taps)
{
    // Keeps its own copy of the list, but only the pointers in it, so the names have to be
    // literals or live as long as the path.
    return [taps](Client& client) {
        climb(client);
        for (const char* const button : taps) {
            client.tap(button);
            // Gives the screen that a tap opens time to appear, since the next button may be on
            // it.
            client.pass(1);
        }
    };
}

static void begin(Client& client, int fights = 0)
{
    client.enterCity(fairPlayer(23));
    // Set before the screen opens, so that it already finds the number of fights when it is built.
    client.player().mutable_tower()->set_fights(fights);
    client.open<HeavenRushTowerMain>();
}

using Result = pb::HeavenRushTowerEndFightRequest;

// Not every fight is won, and no picture shall wait for the end of one.
template <Result::BattleResultType how>
static void finish(Client& client)
{
    // The outcome is a template argument, so each one is a plain function that fits into the table
    // below like the others.
    client.enterCity(fairPlayer(40));
    meetOnTower(client);
    Fight fight(client);
    client.pass(8);
    Result report;
    *report.mutable_defender() = towerRecords().defenders_info.data.front();
    // The report is put together here and handed to the HUD directly, so the outcome shown doesn't
    // depend on how the fight stands.
    report.set_battle_result(how);
    pb::HeavenRushTowerEndFightResponse reply;
    reply.mutable_player_info()->set_rank(57);
    // Stops the fight first, so that it can't go on beneath the result.
    fight.scene().pause(true);
    fight.scene().hud().showTowerResult(report, reply);
}

static void fightInTheTower(Client& client)
{
    client.enterCity(fairPlayer(40).withPet(9003, 2));
    meetOnTower(client);
    client.passUntilScene("BattleScene");
}

std::vector<ScreenPath> towerScreens()
{
    return {
        {"HeavenRushTowerMain", climb},
        {"TowerNew", [](Client& client) { begin(client); }},
        {"TowerFights", climbTo({"Image_fight_record"})},
        {"TowerNoFights",
         [](Client& client) {
             begin(client);
             client.tap("Image_fight_record");
         }},
        {"TowerTroupe", climbTo({"Button_my_information"})},
        {"TowerTroupeOfRow", climbTo({"Button_view"})},
        {"HeavenRushTowerMatch", climbTo({"Button_start_fight"})},
        {"TowerMatchChosen", climbTo({"Button_start_fight", "Image_defender_2_background"})},
        {"TowerMatchTroupe",
         [](Client& client) {
             climbTo({"Button_start_fight"})(client);
             // The main screen has a Button_view too, as TowerTroupeOfRow shows, so the button is
             // looked up in the match screen itself.
             client.tap(client.shown<HeavenRushTowerMatch>()->get("Button_view"));
         }},
        {"HeavenRushTowerHonorShop", climbTo({"Button_honor_shop"})},
        {"TowerShopBack", climbTo({"Button_honor_shop", "Button_info"})},
        {"HeavenRushTowerQuickPurchase",
         [](Client& client) {
             // With as many fights as there are challenges, the start button leads to the purchase
             // instead of the match.
             begin(client, tower::challenges);
             client.tap("Button_start_fight");
         }},
        {"HeavenRushTowerBattle", fightInTheTower, 20},
        {"HeavenRushTowerBattleResult", finish<Result::BATTLE_RESULT_TYPE_WIN>},
        {"TowerLost", finish<Result::BATTLE_RESULT_TYPE_LOSE>},
        {"TowerDrawn", finish<Result::BATTLE_RESULT_TYPE_DRAW>},
    };
}
