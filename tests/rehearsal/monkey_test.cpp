/*
 * Tests the testers: the monkey that walks through the screens at random, and the comparison of
 * the device's records with the server's. A sound program has to give an empty report. Then faults
 * are planted one at a time, and each has to turn up in the report with its own words. The planted
 * faults hang on the shared table of ways, which has to be put back afterwards.
 */
#include "game/App.hpp"
#include "game/Ways.hpp"
#include "game/goddess/GoddessRequests.hpp"
#include "game/player/PlayerInfo.hpp"
#include "game/scenes/GameScene.hpp"
#include "game/scenes/Screen.hpp"
#include "rehearsal/Balance.hpp"
#include "rehearsal/Monkeys.hpp"

#include <gmock/gmock.h>

#include <cstdlib>
#include <unistd.h>

using ::testing::HasSubstr;

// A longer walk: rehearse --monkey
TEST(Monkey, FindsNothingOnAShortWalk)
{
    EXPECT_EQ(letPlay({.seed = 1, .steps = 300}).found, "");
    EXPECT_EQ(letPlay({.seed = 1, .steps = 150, .screen = Monkey::firstStart}).found, "");
}

// Opening the bag does what it must never do.
TEST(Monkey, FindsEveryKindOfFault)
{
    // Lays a node over the opener's parent that swallows each touch, so that no button beneath it
    // answers any more.
    static constexpr auto takeAllTouches = [](Screen& opener) {
        opener.parent()
            ->add(make<Node>(), GameScene::loadingOrder)
            .listen({.began = [](const Touch&) { return Claim::swallow; }});
    };
    // What the report must contain, the fault that is run when the bag opens, and how long a walk
    // may stay silent. Only the endless loop shortens the 60 seconds to 5, as it would otherwise
    // hold up the test for a whole minute.
    const struct
    {
        const char* found;
        std::function<void(Screen& opener)> fault;
        std::chrono::seconds longestSilence{60};
    } faults[]{
        {"a crash (Aborted)", [](Screen&) { std::abort(); }},
        {"no end of this after 5 s",
         [](Screen&) {
             for (;;) pause();
         },
         std::chrono::seconds(5)},
        {"the errors above",
         [](Screen& opener) { opener.parent()->afterFrames(1, [] { throw Error("planted"); }); }},
        {"nothing leads on from MainScene", takeAllTouches},
        {"on the server", [](Screen&) { ++app.GameSession->getPlayerInfo().coin; }},
#ifdef __SANITIZE_ADDRESS__
        {"what stands above",
         [](Screen&) {
             // The compiler would leave out what nobody keeps.
             [[maybe_unused]] static void* volatile lost;
             lost = std::malloc(100);
             lost = nullptr;
         }},
#endif
    };
    // A copy of the real way. The replacement below still calls it, so the bag opens as usual
    // before the fault strikes.
    const Way bag = ways().at(doors::bag);
    for (const auto& [found, fault, longestSilence] : faults) {
        ways()[doors::bag] = [&](Screen& opener, const Errand& errand) {
            bag(opener, errand);
            fault(opener);
        };
        // Some walks lead away from it before it shows.
        std::string report;
        // Up to ten walks of 50 steps, each with another seed. The first report that isn't empty
        // ends the search.
        for (std::uint32_t seed = 1; report.empty() && seed <= 10; ++seed)
            report = letPlay({seed, 50, "UIBag"}, longestSilence).found;
        EXPECT_THAT(report, HasSubstr(found));
    }
    // The table outlives this test, and the replacement refers to variables that do not.
    ways()[doors::bag] = bag;
}

TEST(Monkey, MissesWhatOnlyTheServerKnowsOf)
{
    Client client(
        player().withCoins(500).withWorn(1102).withItem(20001).withLineUp({1003, 1005}, 9001));
    PublicApi::getGoddessList({});
    client.pass(0.5);
    PlayerInfo& me = app.GameSession->getPlayerInfo();
    // Both sides agree at first, so whatever is found later comes from the changes below.
    EXPECT_EQ(differenceOf(me, client.server()), "");
    server::Player& there = client.player();
    auto& info = *there.mutable_info();
    info.set_coin(499);
    info.mutable_maincard()->mutable_cardinfo()->mutable_card_equip(0)->set_level(7);
    info.mutable_petlist(0)->set_level(3);
    there.mutable_formation()->mutable_arena()->mutable_formation()->RemoveLast();
    there.set_rune_energy(5);
    // The one change on the device's side: its only piece is gone while the server still has it.
    // The other changes are made on the server.
    me.decItem(20001, 1);
    const std::string found = differenceOf(me, client.server());
    // Each line gives the device's value first and the server's second, as in 500 and 499 coins.
    for (const char* const one :
         {"coins: 500, 499 on the server", "item 20001: none, 1 on the server",
          "(1102): 1, 7 on the server", "pet 9001, level: 1, 3 on the server",
          "arena line-up, place 2: 1005, none on the server", "rune energy: 0, 5 on the server"})
        EXPECT_THAT(found, HasSubstr(one));
}
