#include "game/App.hpp"
#include "game/player/PlayerInfo.hpp"
#include "rehearsal/Storyline.hpp"

#include <fmt/format.h>
#include <gmock/gmock.h>

// Nobody has to pay to see how the story ends.
TEST(Story, CanBePlayedToItsEndWithoutADiamond)
{
    Client client;
    client.enterCity();
    Storyline story(client);
    while (!story.isOver()) {
        const int diamonds = app.GameSession->getPlayerInfo().cash;
        const Storyline::Step step = story.playQuest();
        fmt::print("{} at level {}: {} new stages, {} again, {:.1f} days\n", step.quest, step.level,
                   step.wins, step.repetitions, step.days);
        EXPECT_GE(app.GameSession->getPlayerInfo().cash, diamonds) << step.quest;
    }
}
