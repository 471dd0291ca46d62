#include "game/App.hpp"
#include "game/player/PlayerInfo.hpp"
#include "rehearsal/Storyline.hpp"

#include <gtest/gtest.h>

// Nobody has to pay to see how the story ends, or to wait long for its next page.
TEST(Story, CanBePlayedToItsEndWithoutADiamond)
{
    constexpr int mostRepetitions = 100;
    constexpr double mostDays = 3.5;
    Client client;
    client.enterCity();
    Storyline story(client);
    int quests = 0;
    for (; !story.isOver(); ++quests) {
        const int diamonds = app.GameSession->getPlayerInfo().cash;
        const Storyline::Step step = story.playQuest();
        SCOPED_TRACE(testing::Message() << step.quest << " at level " << step.level);
        EXPECT_GE(app.GameSession->getPlayerInfo().cash, diamonds);
        EXPECT_LE(step.repetitions, mostRepetitions);
        EXPECT_LE(step.days, mostDays);
    }
    EXPECT_GT(quests, 40);
}
