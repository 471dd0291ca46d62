#include "game/App.hpp"
#include "game/GameSession.hpp"
#include "game/player/FormationData.hpp"
#include "rehearsal/Driver.hpp"

#include <gtest/gtest.h>

// Whole fights of the campaign with players as they usually are when a stage opens.

template <class Player>
static bool wins(int section, int level, std::uint32_t seed = 1)
{
    Client client(fairPlayer(level));
    app.GameSession->setPVEFightCards(app.GameSession->getFormationData().getNormalFormation());
    Fight fight(client, std::make_unique<Stage>(section), seed);
    return Player(fight).play().won;
}

TEST(Balance, ANewcomerWinsHisFirstFightsByWatching)
{
    for (const int section : {10101, 10102, 10104, 10105})
        EXPECT_TRUE(wins<Onlooker>(section, 1 + section % 10 / 2)) << section;
}

TEST(Balance, LateFightsAreWonByWhoeverPlaysThem)
{
    constexpr std::pair<int, int> stages[]{{10512, 39}, {10516, 42}, {10520, 45}}; // and the level
    int watched = 0;
    int played = 0;
    for (const auto& [section, level] : stages)
        for (const std::uint32_t seed : {1, 2}) {
            watched += wins<Onlooker>(section, level, seed);
            played += wins<Tactician>(section, level, seed);
        }
    EXPECT_LE(watched, 3);
    EXPECT_GE(played, watched + 2); // luck may be against him
}
