/*
 * Tests the tester: letPlay walks through the game at random from a seed and returns what it found
 * as text, empty if nothing. One test expects clean walks, one plants faults behind the way to the
 * bag and expects each to be reported in its own words, and one lets client and server drift apart
 * to see what differenceOf says.
 */
#include "game/App.hpp"
#include "game/Ways.hpp"
#include "game/player/PlayerInfo.hpp"
#include "game/scenes/GameScene.hpp"
#include "game/scenes/Screen.hpp"
#include "rehearsal/Balance.hpp"
#include "rehearsal/Monkeys.hpp"

#include <gmock/gmock.h>

#include <cstdlib>
#include <unistd.h>

using ::testing::HasSubstr;

// A longer walk: client --monkey
TEST(Monkey, FindsNothingOnAShortWalk)
{
    EXPECT_EQ(letPlay({.seed = 1, .steps = 300}).found, "");
    EXPECT_EQ(letPlay({.seed = 1, .steps = 150, .screen = Monkey::firstStart}).found, "");
}

// Opening the bag does what it must never do.
TEST(Monkey, FindsEveryKindOfFault)
{
    // Lays an empty node over the screen that swallows every touch, so that no tap reaches the
    // buttons below.
    static constexpr auto takeAllTouches = [](Screen& opener) {
        opener.parent()
            ->add(make<Node>(), GameScene::loadingOrder)
            .listen({.began = [](const Touch&) { return Claim::swallow; }});
    };
    const struct
    {
        const char* found;
        std::function<void(Screen& opener)> fault;
    } faults[]{
        {"a crash (Aborted)", [](Screen&) { std::abort(); }},
        {"no end of this after 5 s",
         [](Screen&) {
             // Returns from each signal only to wait again, so nothing but the time limit given to
             // letPlay ends the walk.
             for (;;) pause();
         }},
        {"the errors above",
         [](Screen& opener) { opener.parent()->afterFrames(1, [] { throw Error("planted"); }); }},
        {"nothing leads on from MainScene", takeAllTouches},
        {"on the server", [](Screen&) { ++app.GameSession->getPlayerInfo().coin; }},
#ifdef __SANITIZE_ADDRESS__
        {"what stands above", [](Screen&) { std::ignore = std::malloc(100); }},
#endif
    };
    // A copy, since the entry is replaced below. The replacement calls it to open the real bag
    // before the fault strikes; looking it up again there would call the replacement itself
    // without end.
    const Way bag = ways().at("UIBag");
    for (const auto& [found, fault] : faults) {
        ways()["UIBag"] = [&](Screen& opener, const Errand& errand) {
            bag(opener, errand);
            fault(opener);
        };
        // Some walks lead away from it before it shows.
        std::string report;
        // Up to ten walks of 50 steps each, ending with the first that reports something.
        for (std::uint32_t seed = 1; report.empty() && seed <= 10; ++seed)
            report = letPlay({seed, 50, "UIBag"}, std::chrono::seconds(5)).found;
        EXPECT_THAT(report, HasSubstr(found));
    }
    // The table is shared by the whole program, so the last fault would otherwise stay in it for
    // later tests.
    ways()["UIBag"] = bag;
}

TEST(Monkey, MissesWhatOnlyTheServerKnowsOf)
{
    Client client(player().withCoins(500).withWorn(1102).withItem(20001));
    PlayerInfo& me = app.GameSession->getPlayerInfo();
    EXPECT_EQ(differenceOf(me, client.server()), "");
    // One difference on either side: the server loses a coin, the client an item.
    client.player().mutable_info()->set_coin(499);
    me.decItem(20001, 1);
    EXPECT_THAT(differenceOf(me, client.server()), HasSubstr("coins: 500, 499 on the server"));
    EXPECT_THAT(differenceOf(me, client.server()), HasSubstr("item 20001: none, 1 on the server"));
}
