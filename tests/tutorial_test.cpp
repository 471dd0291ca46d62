/*
 * Plays the tutorial through the rehearsal client, with the game and its server in one process. A
 * Newcomer looks for the step the guide is showing and follows it until look() finds none; by then
 * the main quest has to be the one after the tutorial. The tests vary what happens on the way:
 * taps beside the target, answers that get lost, and a game that is closed and opened again. The
 * first test plays nothing and checks the list of steps itself, on which the others rely to come
 * to an end.
 */
#include "engine/Image.hpp"
#include "game/App.hpp"
#include "game/guide/NewHandGuideManager.hpp"
#include "game/guide/UINewHandGuide.hpp"
#include "game/player/PlayerInfo.hpp"
#include "game/quest/QuestManager.hpp"
#include "game/scenes/LoginScene.hpp"
#include "mox/LocalSender.hpp"
#include "rehearsal/Client.hpp"
#include "rehearsal/Newcomer.hpp"
#include "rehearsal/Opening.hpp"

#include <gtest/gtest.h>

#include <filesystem>
#include <random>
#include <set>
#include <unistd.h>

using namespace engine;

static constexpr int afterTheTutorial = 10008; // the quest that comes then

TEST(Tutorial, EveryNextStepStandsFurtherDownItsList)
{
    Client client;
    std::set<std::string> names;
    // Positions count from 1, as getIdByGuideId does, so position is raised before it is compared.
    int position = 0, group = 0;
    for (const TutorialStep& step : newHandGuide().guideList()) {
        ++position;
        EXPECT_TRUE(names.insert(step.guide_id).second) << step.guide_id;
        // Going down the list, new_id may stay the same or rise, but must not fall.
        EXPECT_GE(step.new_id, group);
        group = step.new_id;
        // An opening step has two more successors, one for a quest in process and one for a quest
        // whose reward is ready. They are held to the same rule as the plain one.
        std::vector next{step.next_guide_id};
        if (step.isQuest == TutorialStep::opening) {
            next.push_back(step.next_guide_list.inProcess);
            next.push_back(step.next_guide_list.canRewarded);
        }
        // Strictly further down means that no chain of steps can form a circle, so following them
        // must reach "end". That step alone has nothing after it.
        for (const std::string& one : next)
            EXPECT_TRUE(newHandGuide().getIdByGuideId(one) > position || step.guide_id == "end")
                << step.guide_id;
        // Nobody is caught: whoever can't tap anywhere has something to tap at.
        const bool led = !step.building.empty() || step.MainScene_doFunGuide ||
                         step.Stage_doNewGuide || step.guide_id == "end";
        EXPECT_TRUE(led || (step.isSwallowTouches && step.pos && step.size.width > 0))
            << step.guide_id;
    }
    EXPECT_EQ(newHandGuide().guideList().back().guide_id, "end");
}

// --- The first hour, by doing only what the hand points at

static int currentQuest()
{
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
    // Seeded by default, so the taps fall on the same places in every run and a failure can be
    // repeated.
    std::minstd_rand luck;
    Client client;
    Newcomer::letThemCome();
    client.enterCity();
    Newcomer player(client);
    while (const TutorialStep* const step = player.look()) {
        for (int i = 0; i < 5; ++i) {
            const Vec2 place{static_cast<float>(luck() % 1334), static_cast<float>(luck() % 750)};
            const Vec2 way = place - *step->pos;
            // The target is centred on pos, so half its size counts to either side: with a width
            // of 100, a tap 50 to the left still hits.
            const bool onTarget = std::abs(way.x) <= step->touch_size.width / 2 &&
                                  std::abs(way.y) <= step->touch_size.height / 2;
            // A tap on the target would carry the step out, and a step that swallows no touches
            // lets a tap elsewhere through to the game. Neither says whether the player is held in
            // place, so both are left out.
            if (onTarget || step->isSwallowTouches == TutorialStep::none) continue;
            client.tap(place);
            // Compares addresses: the guide must still show the very same entry of its list.
            ASSERT_EQ(player.look(), step) << step->guide_id;
        }
        player.follow();
    }
    EXPECT_EQ(afterTheTutorial, currentQuest());
}

// Whatever an answer was about, once it doesn't come, and the player has to log in again.
TEST(Tutorial, GoesOnAfterEveryAnswerThatGotLost)
{
    Client client;
    Newcomer::letThemCome();
    client.enterCity();
    std::set<std::string> lost;
    client.device().Native = std::make_unique<LocalSender>(
        [&](const std::string& path, const std::string& request) -> LocalSender::Reply {
            // The server handles the request before the answer is dropped. What was asked for has
            // happened there, though the game doesn't hear of it.
            server::Answer answer = client.server().handle(path, request);
            const bool playing = client.scene().name() == "MainScene";
            // Each path fails once, the first time it is asked for in the city; a second request
            // to it is answered. Requests from other scenes aren't noted as lost, because playing
            // is tested first.
            if (playing && lost.insert(path).second) return {.status = Native::noConnection};
            return {answer.status, std::move(answer.body), answer.delay};
        });
    Newcomer player(client);
    while (newHandGuide().isDoNowHand) {
        // Logging in again starts from the first scene, as a fresh start of the game would. The
        // guide then has to pick a step that fits what the server already knows.
        if (player.isLoggedOut()) {
            client.loop().scenes.replace(createFirstScene());
            client.returnToCity();
            client.pass(1);
        }
        player.follow();
    }
    EXPECT_EQ(afterTheTutorial, currentQuest());
    // Without this the test would also pass if hardly an answer had been dropped.
    EXPECT_GT(lost.size(), 15U) << "all that is asked for in the city and on the map";
}

// The server has given what was in it, but its answer got lost.
TEST(Tutorial, IsOverForWhoeverHasOpenedTheLastPresent)
{
    Client client(player());
    const int last = newHandGuide().getIdByGuideId("xslb_1");
    // Ids count from 1 and the vector from 0, hence last - 1.
    client.player().mutable_info()->set_tutorialstep(
        newHandGuide().guideList().at(static_cast<std::size_t>(last - 1)).new_id);
    // With no items left, the present counts as opened although the saved step still points at it.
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
    // Cleared beforehand as well, in case an earlier run with the same process id broke off and
    // left its files.
    Phone() { std::filesystem::remove_all(folder); }
    ~Phone() { std::filesystem::remove_all(folder); }

    // The process id keeps test programs that run side by side out of each other's folder.
    std::filesystem::path folder =
        std::filesystem::temp_directory_path() / ("tutorial-" + std::to_string(getpid()));
    double before = 0; // seconds of earlier evenings
    // The clock belongs to the running client and is replaced with it, so the server adds the time
    // of earlier rounds. After rounds of 40 and 25 seconds it is 65 seconds ahead of the client's
    // clock.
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
    // Outlives the clients below, which borrow its server and folder.
    Phone phone;
    std::set<std::string> seen;
    for (bool over = false; !over;) {
        Client client({.folder = phone.folder, .server = &phone.server});
        const double start = client.clock().now();
        Newcomer::letThemCome();
        if (seen.empty())
            client.enterCity();
        else
            client.returnToCity();
        Newcomer player(client);
        const TutorialStep* step = player.look();
        // Steps seen in earlier rounds are followed again until one turns up that is new. That one
        // is noted but not followed, and the client goes out of scope with it still open. So a
        // round adds one step to seen, and the last round adds none.
        while (step && !seen.insert(step->guide_id).second) {
            player.follow();
            step = player.look();
        }
        over = !step;
        EXPECT_TRUE(!over || currentQuest() == afterTheTutorial);
        phone.before += client.clock().now() - start;
    }
    // One step is gained per round, so this also says that the game was closed more than 60 times.
    EXPECT_GT(seen.size(), 60U);
}
