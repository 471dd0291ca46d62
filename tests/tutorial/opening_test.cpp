/*
 * Plays the battle that opens the game and checks that it reaches its result or the login whether
 * it is won, lost or disturbed. playOpening() brings the client to a named step, or to the end if
 * none is given; a test then interferes with touches or events and lets the game go on.
 */
#include "game/App.hpp"
#include "game/battle/BattleScene.hpp"
#include "game/hud/UIBattleResult.hpp"
#include "game/player/PlayerInfo.hpp"
#include "rehearsal/Opening.hpp"

#include <gtest/gtest.h>

// The battle that opens the game, for whoever has just installed it.
namespace {

TEST(Opening, LeadsFromTheFirstStartToTheLogInAndNeverAgain)
{
    // What the client remembers lies in this folder. Traces of an earlier run would make the first
    // start look like a later one, so it is emptied before use.
    const auto folder = std::filesystem::temp_directory_path() / "first-start";
    std::filesystem::remove_all(folder);
    {
        Client client({.folder = folder, .opening = true});
        client.server().trouble.unreachable = true; // it needs no server
        playOpening(client, "battle_result");
        EXPECT_EQ(app.GameSession->getPlayerInfo().nickname, "奋斗的骚年");
        EXPECT_TRUE(client.get("loot_1").visible());
        playOpening(client);
        EXPECT_EQ(client.scene().name(), "MenuLogin");
        EXPECT_TRUE(app.GameSession->getSlaves().empty()) << "nobody of the story stays";
        client.server().trouble.unreachable = false;
        client.enterCity();
        EXPECT_EQ(client.player().info().level(), 1);
    }
    // The settings are the same as before, so it is the folder alone that makes this start skip
    // the battle.
    const Client again({.folder = folder, .opening = true});
    EXPECT_EQ(again.scene().name(), "LoginConfirm");
    std::filesystem::remove_all(folder);
}

TEST(Opening, AnotherFingerDoesNotKeepThePetAway)
{
    Client client({.opening = true});
    playOpening(client, "main_pet");
    auto& touches = client.loop().touches;
    const engine::Vec2 pet = client.get("skill_5").toScreen({50, 50});
    // The second finger comes down while the first still holds the button, and lifting the first
    // must count all the same.
    touches.began(0, pet);
    touches.began(1, {100, 400});
    touches.ended(0, pet);
    client.pass(2);
    EXPECT_TRUE(client.get("skill_5").get("skill_line").visible()) << "it has been called";
}

// The gate holds without him, and the dragon finds him.
TEST(Opening, IsWonWhereverTheHeroGoes)
{
    Client client({.opening = true});
    playOpening(client, "battle_ui_3");
    auto& fight = dynamic_cast<BattleScene&>(client.scene());
    // The order is repeated each second, so the hero is sent off again whatever else moves him.
    fight.every(1, [&fight] {
        constexpr engine::Vec2 farAway{4600, 1000};
        fight.getHero()->handleEvent(Events::UserClickMove({.destination = farAway}));
    });
    playOpening(client, "battle_result");
    EXPECT_TRUE(client.get("loot_1").visible());
}

// Its guide has something to say at every moment, but not over the result.
TEST(Opening, WhoLosesItComesToTheLogInAsWell)
{
    Client client({.opening = true});
    playOpening(client, "move_to_monster");
    auto& fight = dynamic_cast<BattleScene&>(client.scene());
    fight.getHero()->setDamage(fight.getHero()->getCurrentHP(), false);
    fight.getHero()->handleEvent(Events::Dead({}));
    client.awaitScreen<UIBattleResult>();
    // Time enough for the guide to speak up. If it covered the result, the tap on the button below
    // wouldn't get through.
    client.pass(8);
    client.tap("btn_back");
    client.passUntilScene("MenuLogin");
}

} // namespace
