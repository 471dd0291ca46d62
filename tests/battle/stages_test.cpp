/*
 * Fights different kinds of stage from the request to the report and compares what the player is
 * shown with what the server has booked. A manager or a helper asks for the fight, Fight takes
 * over the scene that comes of it, and play() carries it to its end. Witness stands in for the
 * display on the screen and keeps what it is told. After the end a short wait lets the server's
 * answer reach it, and only then is it read.
 */
#include "Fight.pb.h"
#include "game/App.hpp"
#include "game/campaign/PveManager.hpp"
#include "game/common/PublicApi.hpp"
#include "game/player/FormationData.hpp"
#include "game/player/GameData.hpp"
#include "game/player/PetInfo.hpp"
#include "game/player/PlayerInfo.hpp"
#include "game/worldboss/WorldBossStage.hpp"
#include "rehearsal/Fight.hpp"
#include "tests/WithHud.hpp"

#include <gtest/gtest.h>

// Whole fights from the request to the report, against the server.
namespace {

// Remembers what the player would see.
class Witness : public BattleHud
{
public:
    // Keeps the first line of each dialogue and goes on at once, as nobody is there to tap the
    // lines away.
    void speak(const define::Dialog& lines, Then<> then) override
    {
        spoken.push_back(lines.front().dialog_info);
        then();
    }
    void showStars(int stars) override { shownStars = stars; }
    void showRevival(int place, int seconds) override { revival = {place, seconds}; }
    void showResult(const FightResult& shown) override { result = shown; }
    void showMoonResult(int stood, int) override { waves = stood; }
    void showArenaResult(bool won, const pb::ArenaEndFightResponse&) override { arenaWon = won; }
    void showWorldBossResult(const Outcome& shown) override { outcome = shown; }

    std::vector<std::string> spoken;
    int shownStars = 0;
    std::optional<std::pair<int, int>> revival;
    // Empty as long as nothing was shown, so a missing call can be told from a defeat; tests
    // assert that it is there before they read it.
    std::optional<FightResult> result;
    std::optional<int> waves;
    std::optional<bool> arenaWon;
    std::optional<Outcome> outcome;
};

class Stages : public WithHud<Witness>
{
protected:
    // Takes as much health as is left and then sends the event, so the figure dies through its own
    // handling of death and not just by having no health.
    static void kill(RoleSprite& role)
    {
        role.setDamage(role.getCurrentHP(), false);
        role.handleEvent(Events::Dead({}));
    }
    // Works because the fixture puts a Witness in the place of the usual display; with another one
    // the cast would throw.
    static Witness& witness(const Fight& fight)
    {
        return dynamic_cast<Witness&>(fight.scene().hud());
    }
};

TEST_F(Stages, AWonFightIsToldPaidAndLeadsBackToTheCity)
{
    Client client(player().withLevel(10).withHero(1003, 1, 10));
    app.GameSession->setPVEFightCards({.pet_id = {}, .slave_type = {{1003, 1}}});
    // A reference, so it shows later changes, while the two numbers below are copies from before
    // the fight.
    const PlayerInfo& me = app.GameSession->getPlayerInfo();
    const int coins = me.coin;
    const int energy = me.energy;

    bool begun = false;
    app.PveManager->startFight(10101, {engine::forever, [&](bool agreed) { begun = agreed; }});
    Fight fight(client);
    EXPECT_TRUE(begun);
    EXPECT_EQ(me.energy, energy - app.GameData->sections.get(10101).getEnergyRequire());
    EXPECT_TRUE(fight.play().won);
    client.pass(0.1);

    const Witness& seen = witness(fight);
    EXPECT_EQ(seen.spoken, (std::vector<std::string>{"吃饱了？会打架吗？",
                                                     "别打了别打了……我们就想找个安静地方睡觉。"}));
    ASSERT_TRUE(seen.result);
    EXPECT_TRUE(seen.result->won);
    EXPECT_EQ(seen.result->stars, seen.shownStars);
    // The player's main hero and the one from the line-up.
    EXPECT_EQ(seen.result->cards.size(), 2u);
    EXPECT_GT(seen.result->reply->coinreward(), 0);
    EXPECT_EQ(me.coin, coins + seen.result->reply->coinreward());
    // The stars have to agree in four places: in the result, in their own display, on the server
    // and in the client's data.
    EXPECT_EQ(client.player().sections().at(10101).star(), seen.result->stars);
    EXPECT_EQ(app.GameData->sections.get(10101).star, seen.result->stars);
    EXPECT_EQ(client.device().data.last("setNEvent")->values,
              (std::vector<std::string>{"结束战斗_10101", "end_fight", "10101"}));

    fight.scene().leaveFor(10102);
    client.passUntilScene("MainScene");
    // leaveFor() must carry the next stage over the change of scenes, so that the city knows where
    // to go on.
    EXPECT_EQ(app.GameSession->getNextSectionId(), 10102);
}

// Each kind of stage by its own rules.
TEST_F(Stages, EachKindIsWonInItsOwnWay)
{
    using namespace Consts::BattleResult;
    Client client(player().withLevel(40).withHero(1003, 3, 40).withStage(10118));
    app.GameSession->setPVEFightCards({.pet_id = {}, .slave_type = {{1003, 1}}});
    struct Case
    {
        int winType, drawType, result;
    };
    using namespace Consts::StageWinType;
    using namespace Consts::StageDrawType;
    for (const Case& one : {Case{Attack, PRIMARY, WinMonsterHQDestroyed},
                            {Defense, BONUS, WinMonsterAllDead},
                            {Defense, BOSS, WinMonsterAllDead}}) {
        // Takes the first stage of chapter 1 that has both types, so the test depends on the rules
        // of a stage and not on its number.
        const auto known = std::ranges::find_if(app.GameData->sections, [&](const auto& row) {
            return row.second.chapter_id == 1 && row.second.getWinType() == one.winType &&
                   row.second.getDrawType() == one.drawType;
        });
        ASSERT_NE(known, app.GameData->sections.end());
        const int section = known->second.getID();
        app.PveManager->startFight(section);
        Fight fight(client);
        EXPECT_EQ(fight.play().code, one.result) << section;
        client.pass(0.1);
        ASSERT_TRUE(witness(fight).result) << section;
        EXPECT_EQ(client.player().sections().at(section).star(), witness(fight).result->stars);
        // The next round starts from the city again, so this fight has to be left completely.
        fight.scene().leave();
        client.passUntilScene("MainScene");
    }
}

TEST_F(Stages, BlowsOnAHeadquartersMakeACombo)
{
    constexpr int storm = 10104;
    Client client(player().withLevel(10));
    Fight fight(client, std::make_unique<Stage>(storm));
    while (!fight.scene().getFightState()) fight.pass(0.1);
    const Headquarters& theirs = fight.scene().getStage().monsterEntry();
    RoleSprite& hero = fight.hero();
    // Put right beside the headquarters, so that the way there doesn't use up the ten seconds
    // below.
    hero.setPosition(fight.scene().getTileMap().freePlaceNear(theirs.sprite()->getTile()));
    hero.handleEvent(
        Events::UserClickAttack({.target = *theirs.sprite(), .skill = hero.normalAttack()}));
    while (theirs.hp() == theirs.maxHp() && fight.scene().time() < 10) fight.pass(1 / 60.0);
    // The loop goes on frame by frame and ends with the first loss of health, so exactly one blow
    // has been counted. Without a hit it gives up after ten seconds.
    EXPECT_EQ(hero.combo, 1);
}

TEST_F(Stages, InAPauseNobodyComesAndNoTimePasses)
{
    Client client(player().withLevel(10));
    app.PveManager->startFight(10101);
    Fight fight(client);
    fight.pass(3);
    BattleScene& scene = fight.scene();
    const double left = scene.getStage().timeLeft();
    const std::size_t figures = scene.roles().size();
    scene.pause(true);
    fight.pass(60);
    // Compared exactly, since a single frame that counted would already make a difference. The
    // fight must still be winnable after the pause.
    EXPECT_EQ(scene.getStage().timeLeft(), left);
    EXPECT_EQ(scene.roles().size(), figures);
    scene.pause(false);
    EXPECT_TRUE(fight.play().won);
}

TEST_F(Stages, AfterTheEndNobodyComesAndNoTimePasses)
{
    Client client(player().withLevel(10));
    app.PveManager->startFight(10101);
    Fight fight(client);
    fight.pass(3);
    // The fourteen seconds below end before this delay does, so the scene is looked at while it
    // still waits for the answer.
    client.server().trouble.delay = 15; // the report takes its time
    kill(fight.hero());
    EXPECT_FALSE(fight.play().won);
    const Stage& stage = fight.scene().getStage();
    const double left = stage.timeLeft();
    const std::size_t figures = fight.scene().roles().size();
    fight.pass(14);
    EXPECT_EQ(stage.timeLeft(), left);
    // Figures may still disappear after the end, but none may join, so fewer are allowed and more
    // are not.
    EXPECT_LE(fight.scene().roles().size(), figures);
}

TEST_F(Stages, IntoHellGoesALineUpOfItsOwn)
{
    Client client(
        player().withLevel(40).withHero(1003, 3, 40).withHero(1004, 3, 40).withStage(10119));
    const int road = define::Section::hellId(app.GameData->floors.begin()->second.floor_id, 1);
    std::optional<bool> begun;
    // The numbers are places: 1004 stands first and 1003 second, which is checked below by asking
    // for the servant at place 1.
    app.PveManager->startHellFight(road, {.pet_id = {}, .slave_type = {{1004, 1}, {1003, 2}}},
                                   {engine::forever, [&](bool agreed) { begun = agreed; }});
    client.pass(0.5);
    ASSERT_EQ(begun, true);
    Fight fight(client);
    EXPECT_EQ(fight.scene().getServant(1)->getRoleData().getCardType(), 1004);
    const bool won = fight.play().won;
    client.pass(0.1);
    ASSERT_TRUE(witness(fight).result);
    // The fight may be lost as well; what counts is that the server has noted the same end.
    EXPECT_EQ(client.player().sections().at(road).won(), won);
}

TEST_F(Stages, ARefusedFightLeavesThePlayerWhereHeIs)
{
    Client client(player());
    const auto refused = [&](int section) {
        std::optional<bool> told;
        app.PveManager->startFight(section, {engine::forever, [&](bool agreed) { told = agreed; }});
        client.pass(1);
        // An empty optional isn't equal to false, so this also asks that the answer has come at
        // all.
        return told == false && client.scene().name() == "MainScene" && !client.toast().empty();
    };
    EXPECT_TRUE(refused(10105)) << "the stages before it aren't won";

    PlayerSectionInfo& stage = app.GameData->sections.get(10101);
    // The monster of the first wave, whose attack is one of the columns spoiled below. Both are
    // references into the game's data, so the changes take effect there.
    define::Card& monster = app.GameData->cards.get(StagePlan::read(stage).waves.at(0).monster_id);
    const int energy = client.player().info().energy();
    for (const auto& [column, nonsense] : {std::pair{&stage.enemySetting, "1|0|nobody=1|0|0"},
                                           {&stage.heroBirthPosition, "-900,0,10,10"},
                                           {&stage.tmx_id, "nowhere"},
                                           {&monster.normal_attack, "a skill that nobody knows"}}) {
        // The good value is kept and put back at the end of the round, so that each refusal comes
        // from its own nonsense and later tests find the data whole.
        const std::string sense = std::exchange(*column, nonsense);
        EXPECT_TRUE(refused(10101)) << nonsense;
        EXPECT_EQ(client.player().info().energy(), energy) << "and it has cost nothing";
        *column = sense;
    }
}

TEST_F(Stages, InTheEndlessNightOnlyTheHeadquartersCanFall)
{
    Client client(player().withLevel(30));
    app.PveManager->startFight(Consts::moon_section_id);
    Fight fight(client);
    fight.pass(10);
    fight.hero().useSkill(1);
    fight.pass(0.4);
    // He dies 0.4 seconds into his skill, so the slowed clock and the hidden map have to be set
    // right without him.
    kill(fight.hero());
    fight.pass(10);
    EXPECT_TRUE(fight.hero().isDead());
    EXPECT_EQ(client.clock().scale(), 1) << "his great moment is over";
    EXPECT_TRUE(fight.scene().getTileMap().visible());
    EXPECT_EQ(witness(fight).revival->first, 0);
    // With the ten seconds from before this makes 21, just past the 20 that he has to wait.
    fight.pass(11);
    EXPECT_FALSE(fight.hero().isDead()) << "a hero of one star comes back after 20 seconds";

    EXPECT_TRUE(fight.play().won);
    client.pass(0.1);
    ASSERT_TRUE(witness(fight).waves);
    EXPECT_EQ(client.player().moon().waves(), *witness(fight).waves);
}

TEST_F(Stages, ThePetOfEachLineUpMakesItsHeroStronger)
{
    Client client(player().withLevel(20).withLineUp({1003}, 9002));
    const LineUp lineUp = app.GameSession->getFormationData().getHellFormation();
    app.GameSession->setPVEFightCards(lineUp);
    const double alone = RoleData(app.GameSession->getPlayerInfo().getMainCard()).getBaseData().HP;
    // The column counts in ten-thousandths: 500 would be 0.05, and a hero with 1000 health would
    // have 1050.
    const double more = app.GameSession->getPetInfo().getPet(9002)->define->maincard_hp_add / 1e4;
    ASSERT_GT(more, 0);
    // The campaign takes the line-up set above, while hell is handed its own, so the pet has to be
    // found on each of these ways.
    for (const Party& party : {Party::ofCampaign(), Party::ofArena(), Party::ofHell(lineUp)}) {
        const Fight fight(client, std::make_unique<Stage>(10101, party));
        EXPECT_NEAR(fight.hero().getBaseHP(), alone * (1 + more), 1);
    }
}

TEST_F(Stages, ADuelInTheArenaIsFoughtWithoutThePlayer)
{
    Client client(player().withLevel(30).withHero(1003, 2, 30));
    meetOpponent(client);
    Fight fight(client);
    EXPECT_FALSE(fight.scene().takesTaps());
    const Outcome outcome = fight.play();
    client.pass(0.1);
    EXPECT_EQ(witness(fight).arenaWon, outcome.won);
    // The player has never fought here, so his wins are one after a victory and none after a
    // defeat.
    EXPECT_EQ(client.player().arena().wins(), outcome.won ? 1 : 0);

    fight.scene().leave();
    client.passUntilScene("MainScene");
    EXPECT_EQ(app.GameSession->getEnterMainScentype(), Consts::BackToMainScene::PVP);
}

TEST_F(Stages, WhatFallsInTheValleyOfTheWorldBossIsExploit)
{
    Client client(player().withLevel(40));
    meetWorldBoss(client);
    Fight fight(client);
    fight.pass(8);
    const auto& stage = dynamic_cast<WorldBossStage&>(fight.scene().getStage());
    EXPECT_EQ(stage.getActiveMonsters(), 50);
    // Finds the boss among the other figures by the role that the stage names as the real one; his
    // death alone decides the fight.
    for (RoleSprite* const role : fight.scene().roles())
        if (role->getRoleData().getRoleID() == stage.realBoss()) kill(*role);
    EXPECT_EQ(fight.play().code, Consts::BattleResult::WinBossDead);
    client.pass(0.1);
    EXPECT_EQ(witness(fight).outcome, (Outcome{Consts::BattleResult::WinBossDead, true}));
    EXPECT_GE(stage.exploit(), 50);
    // The server must have booked the same exploit that the stage has counted.
    EXPECT_EQ(client.player().boss().exploit(), stage.exploit());
}

} // namespace
