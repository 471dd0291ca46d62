/*
 * Stages fights on a test client and checks how the pet's strike, the close-up of the hero's skill
 * and the presence of a display affect them. The fixture picks the pet, and its helpers bring a
 * fight to its running state and put monsters at a known distance. The tests then pass time in
 * small portions and compare hit points, the scene's own time and the scale of the client's clock.
 * The last test plays one scripted fight twice and compares the two transcripts.
 */
#include "engine/Display.hpp"
#include "game/App.hpp"
#include "game/common/Random.hpp"
#include "game/hud/UIBattle.hpp"
#include "game/player/GameData.hpp"
#include "game/player/PetInfo.hpp"
#include "game/player/PlayerInfo.hpp"
#include "game/role/MonsterSprite.hpp"
#include "rehearsal/Fight.hpp"

#include <fmt/format.h>
#include <gtest/gtest.h>

// What a player sees of a fight, and what of it the fight feels.
namespace {

struct Seen : testing::Test
{
    Client client{player().withLevel(40).withPet(9001)};

    // The client is a member and so exists before this body runs, which reaches the session
    // through app.
    Seen() { app.GameSession->setPVEFightPet(app.GameSession->getPetInfo().getPet(9001)); }

    static void begin(Fight& fight)
    {
        while (!fight.scene().getFightState()) fight.pass(0.1);
    }

    // The local pointer ends with the return, so the reference is good only as long as the scene
    // keeps the monster.
    static RoleSprite& sendMonster(Fight& fight, float x)
    {
        const auto card = CardInfo::newByMonster(app.GameData->cards.get(13011));
        const auto monster = engine::make<MonsterSprite>(fight.scene(), RoleData(card));
        monster->setPosition(fight.hero().position() + engine::Vec2{x, 0});
        fight.scene().join(monster);
        return *monster;
    }
};

TEST_F(Seen, ThePetStrikesAllAroundTheHeroWhileTheFightStandsStill)
{
    Fight fight(client, std::make_unique<Stage>(10101));
    begin(fight);
    const RoleSprite& near = sendMonster(fight, 400);
    const RoleSprite& far = sendMonster(fight, 2400);
    // Read after both monsters have joined, so that the exact comparison further down covers
    // nothing but the pet's strike.
    const double time = fight.scene().time();
    EXPECT_TRUE(fight.scene().petSkill());
    EXPECT_FALSE(fight.scene().petSkill()) << "it is there already";
    fight.pass(1.2);
    EXPECT_LT(near.getCurrentHP(), near.getBaseHP());
    EXPECT_EQ(far.getCurrentHP(), far.getBaseHP());
    EXPECT_EQ(fight.scene().time(), time);
    // At 1.2 seconds the scene's time hadn't moved at all; by 2.4 it runs again, and the pet can
    // be called anew.
    fight.pass(1.2);
    EXPECT_GT(fight.scene().time(), time);
    EXPECT_TRUE(fight.scene().petSkill());
}

TEST_F(Seen, WithoutAPetInTheMoodNothingStops)
{
    // Builds a new fight on each call, so what was changed about the pet beforehand holds from the
    // fight's beginning.
    const auto noneComes = [this] {
        Fight fight(client, std::make_unique<Stage>(10101));
        begin(fight);
        const double time = fight.scene().time();
        EXPECT_FALSE(fight.scene().petSkill());
        fight.pass(0.5);
        EXPECT_GT(fight.scene().time(), time);
    };
    // One below the least mood: the pet is there but doesn't come. The second round has no pet at
    // all.
    app.GameSession->getMainPet()->mood = Consts::petMinMood - 1;
    noneComes();
    app.GameSession->setPVEFightPet(nullptr);
    noneComes();
}

// However it ends, time and ground are back.
TEST_F(Seen, TheHerosGreatSkillIsSeenFromNear)
{
    Fight fight(client, std::make_unique<Stage>(10101));
    begin(fight);
    BattleScene& scene = fight.scene();
    const auto& clock = client.clock();
    const auto& ground = scene.getTileMap();
    // The zoom is on the ground's parent, so it can be read even while the ground itself is
    // hidden.
    const auto nearness = [&] { return ground.parent()->scaleX(); };

    ASSERT_TRUE(fight.hero().useSkill(1));
    fight.pass(0.4);
    // 750 / 450 is about 1.67, reached within 0.4 seconds.
    EXPECT_NEAR(nearness(), 750 / 450.0, 0.01);
    EXPECT_EQ(clock.scale(), 0.7);
    EXPECT_FALSE(ground.visible());
    fight.pass(3);
    EXPECT_EQ(nearness(), 1);
    EXPECT_EQ(clock.scale(), 1);
    EXPECT_TRUE(ground.visible());

    scene.startCloseUp(fight.hero());
    fight.pass(0.1);
    scene.endCloseUp(); // before it has arrived
    fight.pass(0.5);
    EXPECT_EQ(nearness(), 1);
    EXPECT_EQ(clock.scale(), 1);
    EXPECT_TRUE(ground.visible());

    scene.startCloseUp(fight.hero());
    fight.pass(0.5);
    // Left in the middle of a close-up. The clock belongs to the client and outlives the scene, so
    // a scale of 0.7 left behind would slow the city too.
    scene.leave();
    client.passUntilScene("MainScene");
    EXPECT_EQ(clock.scale(), 1);
}

// All that happens in half a minute in which the player uses whatever he has.
std::string story(Client& client, std::shared_ptr<BattleHud> hud)
{
    // The same seed for each telling, so both draw the same random numbers from the start.
    Random::seed(3);
    const auto scene = engine::make<BattleScene>(std::make_unique<Stage>(10101), std::move(hud));
    client.loop().scenes.replace(scene);
    client.pass(0.1);
    scene->start();
    while (scene->find("nextBtn")) client.tap("nextBtn");
    while (!scene->getFightState()) client.pass(1 / 60.0);
    std::string told;
    // 300 steps of 0.1 seconds. The hero's skill is tried at steps 20, 70 and so on to 270, the
    // pet's at 99, 199 and 299.
    for (int i = 0; i < 300; ++i) {
        if (i % 50 == 20) scene->getHero()->useSkill(1);
        if (i % 100 == 99) scene->petSkill();
        client.pass(0.1);
        for (const RoleSprite* const role : scene->roles())
            told += fmt::format("{} {} {:.2f} {:.2f}|", role->getRoleData().getRoleID(),
                                role->getCurrentHP(), role->x(), role->y());
    }
    return told;
}

TEST_F(Seen, AFightIsTheSameWhetherOrNotSomebodyLooks)
{
    const std::string unseen = story(client, engine::make<UIBattle>());
    engine::Display display(engine::Display::Kind::unseen, "test");
    // The loop holds a bare pointer to a local object, so it has to be cleared before this test
    // returns.
    client.loop().display = &display;
    const std::string seen = story(client, engine::make<UIBattle>());
    client.loop().scenes.replace(engine::make<engine::Scene>("Dark"));
    client.pass(0.1);
    client.loop().display = nullptr;
    // Compared as a bool, so that a failure doesn't print two transcripts of 300 steps.
    EXPECT_TRUE(seen == unseen);
}

} // namespace
