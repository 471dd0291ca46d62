/*
 * Checks the list of tutorial steps and then plays the tutorial through a simulated client.
 * Newcomer does the playing: look() gives the step the hand is at, or null when there is none, and
 * follow() does what it asks. Most tests repeat the two until nothing is left, while they disturb
 * the player with stray taps, slow or lost answers, lost fights or restarts. Where the tutorial is
 * played to its end, the main quest tells whether it came out right.
 */
#include "engine/Image.hpp"
#include "game/App.hpp"
#include "game/battle/BattleScene.hpp"
#include "game/hud/UIBattleResult.hpp"
#include "game/player/PlayerInfo.hpp"
#include "game/quest/QuestManager.hpp"
#include "game/scenes/LoginScene.hpp"
#include "game/shop/UIShopFastBuy.hpp"
#include "game/tutorial/NewHandGuideManager.hpp"
#include "game/tutorial/UINewHandGuide.hpp"
#include "rehearsal/Client.hpp"
#include "rehearsal/LocalSender.hpp"
#include "rehearsal/Newcomer.hpp"
#include "rehearsal/Opening.hpp"

#include <gtest/gtest.h>

#include <filesystem>
#include <random>
#include <set>
#include <unistd.h>

using namespace engine;

static constexpr int afterTheTutorial = 10008; // the quest that comes then

// Each successor has to stand at a later position, so the steps can't run in a circle and the list
// leads to "end". The third step, for example, may only name the fourth or a later one.
TEST(Tutorial, EveryNextStepStandsFurtherDownItsList)
{
    Client client;
    std::set<std::string> names;
    int position = 0, group = 0;
    for (const TutorialStep& step : newHandGuide().guideList()) {
        // Counted before use, so positions start at 1, like the ids from getIdByGuideId() they are
        // compared with.
        ++position;
        EXPECT_TRUE(names.insert(step.guide_id).second) << step.guide_id;
        EXPECT_GE(step.new_id, group);
        group = step.new_id;
        std::vector next{step.next_guide_id};
        // Such a step can go on in two more ways, depending on the state of its quest, and these
        // must lead forward too.
        if (step.isQuest == TutorialStep::opening) {
            next.push_back(step.next_guide_list.inProcess);
            next.push_back(step.next_guide_list.canRewarded);
        }
        for (const std::string& one : next)
            EXPECT_TRUE(newHandGuide().getIdByGuideId(one) > position || step.guide_id == "end")
                << step.guide_id;
        // Nobody is caught: whoever can't tap anywhere has something to tap at.
        const bool led = !step.building.empty() || step.MainScene_doFunGuide ||
                         step.Stage_doNewGuide || step.guide_id == "end";
        // A place or a sign is not enough: without a width there would be nothing to hit.
        const bool points = (step.pos || !step.sign.empty()) && step.size.width > 0;
        EXPECT_TRUE(led || (step.isSwallowTouches && points)) << step.guide_id;
    }
    EXPECT_EQ(newHandGuide().guideList().back().guide_id, "end");
}

// --- The first hour, by doing only what the hand points at

static int currentQuest()
{
    // No main quest gives 0, which can't be mistaken for the quest that is expected.
    return app.GameSession->getQuest().getCurrentMainQuestID().value_or(0);
}

TEST(Tutorial, ANewPlayerIsLedThroughHisFirstHour)
{
    Client client({.opening = true});
    playOpening(client);
    Newcomer::letThemCome();
    client.enterCity();
    Newcomer player(client);
    while (player.look()) player.follow();
    EXPECT_EQ(afterTheTutorial, currentQuest());
    EXPECT_EQ(0, app.GameSession->getPlayerInfo().itemNum(70002)) << "the present is open";
}

TEST(Tutorial, WhoeverTapsElsewhereIsStillLed)
{
    // Without a seed of its own the generator gives the same numbers in each run, so a failure can
    // be repeated.
    std::minstd_rand luck;
    Client client;
    Newcomer::letThemCome();
    client.enterCity();
    Newcomer player(client);
    while (const TutorialStep* const step = player.look()) {
        for (int i = 0; i < 5; ++i) {
            const Vec2 place{static_cast<float>(luck() % 1334), static_cast<float>(luck() % 750)};
            // The distance from the middle of the target, which reaches half its size to each
            // side: at a width of 100, a tap 50 beside the middle still hits and one 51 beside it
            // doesn't.
            const Vec2 way = place - *step->pos;
            const bool onTarget = std::abs(way.x) <= step->touch_size.width / 2 &&
                                  std::abs(way.y) <= step->touch_size.height / 2;
            // A tap on the target would rightly move the tutorial on, and a step that doesn't
            // swallow touches lets them through to the game, so neither is tried.
            if (onTarget || step->isSwallowTouches == TutorialStep::none) continue;
            client.tap(place);
            // Compares pointers into the list: the stray tap must have left the very same step in
            // place.
            ASSERT_EQ(player.look(), step) << step->guide_id;
        }
        player.follow();
    }
    EXPECT_EQ(afterTheTutorial, currentQuest());
}

// The answers take their time, and so he taps again, wherever his finger is.
TEST(Tutorial, WhoeverIsImpatientIsStillLed)
{
    std::minstd_rand luck;
    Client client;
    Newcomer::letThemCome();
    client.enterCity();
    // Set only after the city has been entered, so the login isn't slowed down.
    client.server().trouble.delay = 0.15;
    Newcomer player(client);
    while (const TutorialStep* const step = player.look()) {
        // Kept for all three taps. The first may already bring the next step, and the others then
        // land where the hand used to be.
        const Vec2 place = *step->pos;
        for (int taps = 0; taps < 3 && client.scene().name() != "BattleScene"; ++taps) {
            client.tap(place);
            // Waits between 0 and 1.95 seconds, so some taps come before the answer and others
            // after it.
            client.pass(0.05 * static_cast<double>(luck() % 40));
        }
        player.follow();
    }
    EXPECT_EQ(afterTheTutorial, currentQuest());
}

namespace {

// Whatever is asked for fails once: the answer doesn't come and the player has to log in again, or
// it is no.
class TutorialInTrouble : public testing::TestWithParam<bool>
{};

} // namespace

// Runs once with lost answers and once with refused ones. After a lost one the player logs in
// again and goes on from what the server has stored.
TEST_P(TutorialInTrouble, GoesOnAfterEveryFailure)
{
    const bool refused = GetParam();
    Client client;
    Newcomer::letThemCome();
    client.enterCity();
    std::set<std::string> failed;
    client.device().Native = std::make_unique<LocalSender>(
        [&](const std::string& path, const std::string& request) -> LocalSender::Reply {
            // A path is noted only in the city, because && stops before the insertion elsewhere.
            // insert() reports true just the first time, so each path fails once and works from
            // then on.
            const bool fails = client.scene().name() == "MainScene" && failed.insert(path).second;
            constexpr int error = 1001;
            // Written for each request, so the error is taken back before the next one is handled.
            client.server().trouble.error = fails && refused ? error : 0;
            server::Answer answer = client.server().handle(path, request);
            // The server has already done what was asked, only the client doesn't know. When it
            // asks again, it can meet its own earlier success.
            if (fails && !refused) return {.status = Native::noConnection};
            return {answer.status, std::move(answer.body), answer.delay};
        });
    Newcomer player(client);
    // Asks the guide itself and not look(), as the loop has to go on while the player is logged
    // out.
    while (newHandGuide().isDoNowHand) {
        if (player.isLoggedOut()) {
            client.loop().scenes.replace(createFirstScene());
            client.returnToCity();
            client.pass(1);
        }
        player.follow();
    }
    EXPECT_EQ(afterTheTutorial, currentQuest());
    // Guards the test itself: if hardly anything had failed, the rest would prove little.
    EXPECT_GT(failed.size(), 15U) << "all that is asked for in the city and on the map";
}

INSTANTIATE_TEST_SUITE_P(LostOrRefused, TutorialInTrouble, testing::Bool());

// --- What comes in between

namespace {

// A new player who has been led as far as a step.
class TutorialAt : public testing::Test
{
protected:
    // Stops at the step without doing it. If the tutorial ends before the step is reached, look()
    // is null and the assertion fails.
    void goTo(const std::string& guide_id)
    {
        Newcomer::letThemCome();
        client.enterCity();
        while (player.look() && player.look()->guide_id != guide_id) player.follow();
        ASSERT_TRUE(player.look()) << guide_id;
    }
    void leadOn()
    {
        while (player.look()) player.follow();
        EXPECT_EQ(afterTheTutorial, currentQuest());
    }

    Client client;
    // Declared after the client, because members are built in this order and the newcomer needs a
    // finished client.
    Newcomer player{client};
};

} // namespace

TEST_F(TutorialAt, LeadsBackToAFightThatWasLost)
{
    goTo("quest2_5");
    client.tap(*player.look()->pos);
    client.passUntilScene("BattleScene");
    auto& fight = dynamic_cast<BattleScene&>(client.scene());
    // The condition also acts: it taps the talk away as long as there is any, since the hero must
    // be there and the fight running before he can fall.
    client.passUntil([&] {
        if (const Node* const talk = client.scene().find("nextBtn")) client.tap(*talk);
        return fight.getHero() && fight.time() > 1;
    });
    RoleSprite& hero = *fight.getHero();
    hero.setDamage(hero.getCurrentHP(), false);
    hero.handleEvent(Events::Dead({}));
    client.awaitScreen<UIBattleResult>();
    client.pass(1);
    EXPECT_FALSE(client.get("equipBtn").shown()) << "he has yet to learn about that";
    client.tap("btn_again");
    client.passUntilScene("MainScene");
    client.pass(1);
    // One step before the one he left from: the hand leads him to the fight anew.
    EXPECT_EQ("quest2_4", player.look()->guide_id);
    leadOn();
}

TEST_F(TutorialAt, MakesWayForWhoeverLacksTheEnergyToFight)
{
    goTo("quest2_5");
    constexpr int diamonds = 200;
    // Both sides are set by hand, as the client isn't told when a test changes the server's
    // player.
    client.player().mutable_info()->set_energy(0);
    client.player().mutable_info()->set_cash(diamonds);
    app.GameSession->getPlayerInfo().energy = 0;
    app.GameSession->getPlayerInfo().cash = diamonds;
    client.tap(*player.look()->pos);
    client.pass(1);
    client.tap("btnAddEnergy");
    client.awaitScreen<UIShopFastBuy>();
    client.pass(1);
    for (const char* const button : {"buyBtn", "useBtn", "ExitBtn"}) {
        client.tap(button);
        client.pass(1);
    }
    // The purchase was a detour, so the hand must still be at the step that lacked the energy.
    EXPECT_EQ("quest2_5", player.look()->guide_id);
    leadOn();
}

TEST_F(TutorialAt, PaysForTheDrawIfTheFreeOneIsGone)
{
    goTo("quest5_4");
    constexpr int minute = 60;
    (*client.player().mutable_free_draws())["coin"] = client.clock().seconds() + minute;
    player.follow();
    EXPECT_EQ("quest5_7", player.look()->guide_id);
    const int coins = app.GameSession->getPlayerInfo().coin;
    player.follow();
    EXPECT_EQ("quest5_8", player.look()->guide_id);
    EXPECT_LT(app.GameSession->getPlayerInfo().coin, coins);
    leadOn();
}

// Most of its quests are over, and nobody waits for him where the hand leads.
TEST(Tutorial, LetsGoOfWhoeverHasComeFurtherByHimself)
{
    constexpr int further = 10013;
    Client client(player()
                      .withLevel(8)
                      .withStage(10105)
                      .withQuest(further, QuestState::CANACCEPT)
                      .withItem(70018));
    // The stored progress says that nothing was done, although quest and level say otherwise. The
    // new login below lets the client find out.
    client.player().mutable_info()->set_tutorialstep(0);
    Newcomer::letThemCome();
    client.loop().scenes.replace(createFirstScene());
    client.returnToCity();
    client.pass(1);
    Newcomer newcomer(client);
    EXPECT_EQ("jh_1", newcomer.look()->guide_id);
    while (newcomer.look()) newcomer.follow();
    // His own quest is where it was: the tutorial neither took it over nor set it back.
    EXPECT_EQ(further, currentQuest());
}

// --- Breaks

// The server has given what was in it, but its answer got lost.
TEST(Tutorial, IsOverForWhoeverHasOpenedTheLastPresent)
{
    Client client(player());
    const int last = newHandGuide().getIdByGuideId("xslb_1");
    // The player's record holds the step's new_id and not its position, and ids count from 1,
    // hence last - 1 for the index.
    client.player().mutable_info()->set_tutorialstep(
        newHandGuide().guideList().at(static_cast<std::size_t>(last - 1)).new_id);
    // The bag is empty, so the present can't be opened a second time and the hand would have
    // nothing to point at.
    client.player().clear_items();
    Newcomer::letThemCome();
    client.loop().scenes.replace(createFirstScene());
    client.returnToCity();
    EXPECT_EQ(Newcomer(client).look(), nullptr);
}

namespace {

// A phone that remembers, and a server that goes on while it is off.
struct Phone
{
    Phone() { std::filesystem::remove_all(folder); }
    ~Phone() { std::filesystem::remove_all(folder); }

    // The process id keeps test processes that run at the same time out of each other's folders.
    std::filesystem::path folder =
        std::filesystem::temp_directory_path() / ("tutorial-" + std::to_string(getpid()));
    double before = 0; // seconds of earlier evenings
    // The server adds the earlier evenings to the running clock, so its time goes on across
    // restarts: after evenings of 40 and 25 seconds the third begins with 65 added.
    server::Server server{
        {.rules = server::readRules(builtResources()),
         .clock = [this] { return static_cast<std::int64_t>(loop().clock().now() + before); },
         .folder = {},
         .passwordCost = 16}};
};

} // namespace

// The game is closed as soon as a new step is there, and opened again.
TEST(Tutorial, GoesOnWhereItWasAfterEveryBreak)
{
    // Stands outside the loop because the server and the folder must outlive each client that is
    // opened on them.
    Phone phone;
    std::set<std::string> seen;
    for (bool over = false; !over;) {
        Client client({.folder = phone.folder, .server = &phone.server});
        const double start = client.clock().now();
        Newcomer::letThemCome();
        // Only the first evening creates the player; later ones come back to him.
        if (seen.empty())
            client.enterCity();
        else
            client.returnToCity();
        Newcomer player(client);
        const TutorialStep* step = player.look();
        // Follows the steps known from earlier evenings and stops at the first that is new, or
        // when none is left. A new one ends the evening right there, before it is done.
        while (step && !seen.insert(step->guide_id).second) {
            player.follow();
            step = player.look();
        }
        over = !step;
        EXPECT_TRUE(!over || currentQuest() == afterTheTutorial);
        phone.before += client.clock().now() - start;
    }
    // Each evening adds one step at most, so this many names also means more than 60 restarts.
    EXPECT_GT(seen.size(), 60U);
}
