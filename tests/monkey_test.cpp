#include "game/App.hpp"
#include "game/player/PlayerInfo.hpp"
#include "rehearsal/Balance.hpp"
#include "rehearsal/Monkeys.hpp"

#include <gmock/gmock.h>

using ::testing::HasSubstr;

// A longer walk: client --monkey
TEST(Monkey, FindsNothingOnAShortWalk)
{
    EXPECT_EQ(letPlay({.seed = 1, .steps = 300}).found, "");
}

TEST(Monkey, MissesWhatOnlyTheServerKnowsOf)
{
    Client client(player().withCoins(500).withWorn(1102).withItem(20001));
    PlayerInfo& me = app.GameSession->getPlayerInfo();
    EXPECT_EQ(differenceOf(me, client.server()), "");
    client.player().mutable_info()->set_coin(499);
    me.decItem(20001, 1);
    EXPECT_THAT(differenceOf(me, client.server()), HasSubstr("coins: 500, 499 on the server"));
    EXPECT_THAT(differenceOf(me, client.server()), HasSubstr("item 20001: none, 1 on the server"));
}
