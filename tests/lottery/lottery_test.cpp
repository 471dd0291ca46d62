/*
 * Plays the lottery through a rehearsed client: each test describes a player, opens UILottery,
 * taps widgets by name and lets game time pass before it looks. Labels and toasts tell what the
 * player sees, app.GameSession what the client believes, and client.player() is the server's own
 * record, which tests also change to set up a situation.
 */
#include "engine/Label.hpp"
#include "game/App.hpp"
#include "game/lottery/UILottery.hpp"
#include "game/player/PlayerInfo.hpp"
#include "game/shop/UIShopFastBuy.hpp"
#include "rehearsal/Client.hpp"
#include "rehearsal/Prizes.hpp"
#include "tests/SameRecords.hpp"

#include <gtest/gtest.h>

TEST(Lottery, APrizeTellsWhatItIs)
{
    Client client(player().withLevel(5));
    auto& screen = client.open<UILottery>();
    client.tap(screen.get("cash_lottery").get("prize_2"));
    client.pass(0.5);
    EXPECT_EQ(client.get<Label>("Description").text(), "披风阿正在奖池里等你很久了。");
}

TEST(Lottery, SellsAsManyDrawsAsThePlayerCanPayFor)
{
    constexpr int ticket = 20001;
    // 6500 coins pay for three draws at 2000 each and leave 500, too few for a fourth.
    Client client(player().withLevel(10).withCoins(3 * 2000 + 500).withDiamonds(100));
    // Both free draws are an hour away, so that every draw below has to be paid for.
    for (const char* const pool : {"coin", "ticket"})
        (*client.player().mutable_free_draws())[pool] = client.clock().seconds() + 3600;
    auto& screen = client.open<UILottery>();
    auto& coins = screen.get("coin_lottery");
    // The count starts at one, so two taps make it three: 3 * 2000 = 6 000. A fourth would cost
    // 8000, and the refused tap leaves the count alone, as the 500 coins left after the draw
    // prove.
    for (int i = 0; i < 2; ++i) client.tap(coins.get("plus"));
    EXPECT_EQ(coins.get<Label>("cost").text(), "6 000");
    client.tap(coins.get("plus"));
    EXPECT_EQ(client.toast(), "金币不足");
    client.tap(coins.get("btn_lottery"));
    client.pass(0.5);
    const PlayerInfo& me = app.GameSession->getPlayerInfo();
    EXPECT_EQ(me.coin, 500);
    EXPECT_EQ(client.player().info().coin(), 500);
    // One tap for each of the three prizes, and the last one closes the result.
    for (int i = 0; i < 3; ++i) client.tap("show_jieguo");
    EXPECT_FALSE(screen.get("show_jieguo").visible());
    client.tap(coins.get("btn_lottery"));
    EXPECT_EQ(client.toast(), "金币不足");

    // Who has no ticket is sold one on the spot.
    auto& tickets = screen.get("cash_lottery");
    // Buying only puts the ticket into the bag. The draw itself needs a second tap after the shop
    // is closed.
    client.tap(tickets.get("btn_lottery"));
    client.awaitScreen<UIShopFastBuy>();
    client.tap("buyBtn");
    client.pass(0.5);
    EXPECT_EQ(me.itemNum(ticket), 1);
    client.tap("ExitBtn");
    client.pass(0.5);
    client.tap(tickets.get("btn_lottery"));
    client.pass(0.5);
    EXPECT_TRUE(screen.get("show_jieguo").visible());
    expectWhatTheServerHolds(client);
}

TEST(Lottery, AFreeDrawThatWasTakenElsewhereCountsDown)
{
    Client client(player().withLevel(10));
    auto& coins = client.open<UILottery>().get("coin_lottery");
    (*client.player().mutable_free_draws())["coin"] = client.clock().seconds() + 600;
    client.tap(coins.get("btn_lottery_free"));
    client.pass(0.5);
    EXPECT_FALSE(coins.get("btn_lottery_free").visible());
    EXPECT_EQ(coins.get<Label>("free_time").text(), "10:00 后免费");
}

TEST(Lottery, WhoeverIsWonIsShown)
{
    constexpr int dragon = 9004, cook = 11001;
    Client client(player().withLevel(5));
    auto& screen = client.open<UILottery>();
    winAlways(client, {{pb::DefineItemPB::TYPE_PET, dragon}, {pb::DefineItemPB::TYPE_CARD, cook}});
    client.tap(screen.get("coin_lottery").get("btn_lottery_free"));
    const auto& result = screen.get("show_jieguo");
    client.passUntil([&] { return result.visible(); });
    // The result has only just become visible. This early tap must not skip the first prize, which
    // the checks below still expect to find.
    client.tap(result); // once too often
    client.pass(0.5);
    EXPECT_TRUE(result.get("hero").shown());
    EXPECT_FALSE(result.get<Label>("text_award_name").text().empty());

    // A hero has the stage to himself.
    client.tap(result);
    client.pass(0.5);
    EXPECT_FALSE(result.get("Image_award").visible());
    EXPECT_TRUE(result.get("hero_award").shown());
    EXPECT_EQ(result.get<Label>("hero_name").text(), app.GameData->cards.get(cook).card_name);
}
