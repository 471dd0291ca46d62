/*
 * Buys things by tapping widgets and checks that the purse in the client's app and the one the
 * server keeps agree afterwards. The fixture starts a level 20 player with 400 diamonds and puts a
 * money bar on the scene, over which each test opens its window. Time is simulated: after a tap
 * the test lets some of it pass, so that the reply is in before anything is compared.
 */
#include "engine/Button.hpp"
#include "engine/Label.hpp"
#include "game/App.hpp"
#include "game/campaign/UIStageDetailNotice.hpp"
#include "game/pieces/MoneyBar.hpp"
#include "game/player/PetInfo.hpp"
#include "game/player/PlayerInfo.hpp"
#include "game/scenes/Opening.hpp"
#include "game/shop/UIShopBuyWin.hpp"
#include "game/shop/UIShopFastBuy.hpp"
#include "rehearsal/Client.hpp"

#include <gtest/gtest.h>

namespace {

constexpr int stone = 50001;
constexpr int fullEnergy = 200;
constexpr int diamonds = 400;

// Somebody in the city, with a screen that lacks something.
struct Buying : testing::Test
{
    Client client{player().withLevel(20).withDiamonds(diamonds).withPet(9001)};
    Screen& opener = client.scene().add(make<MoneyBar>());

    bool shows(const char* widget) { return client.scene().find(widget); }
};

} // namespace

TEST_F(Buying, TheWindowSellsAsManyAsTheDiamondsAllow)
{
    const shopMessage goods(stone);
    // The division rounds down, so the tap on plus asks for one piece more than the diamonds can
    // pay.
    const int affordable = diamonds / goods.originPrice;
    int told = 0;
    const auto open = [&]() -> UIShopBuyWin& {
        auto& window = openOver(opener, make<UIShopBuyWin>(goods), {.hidesOpener = false});
        // Both windows of this test count into the same variable, so it must still be 1 after the
        // second one has sold nothing.
        window.setCallback([&] { ++told; });
        client.pass(0.2);
        return window;
    };
    open().setGoodsNum(affordable);
    client.tap("plus");
    EXPECT_EQ(client.toast(), "钻石不足");
    client.tap("buyBtn");
    client.pass(1);
    EXPECT_FALSE(shows("buyBtn"));
    EXPECT_EQ(told, 1);
    EXPECT_EQ(app.player().itemNum(stone), affordable);
    EXPECT_EQ(app.player().cash, diamonds - affordable * goods.price());
    EXPECT_EQ(client.player().info().cash(), app.player().cash);

    // Too many are not sold, but the player may buy diamonds.
    open().setGoodsNum(5000);
    EXPECT_EQ(client.get<Label>("count_label").text(), std::to_string(999 - affordable))
        << "a stack ends at 999";
    client.tap("buyBtn");
    client.tap("confirmBtn");
    EXPECT_EQ(client.toast(), "尚未开启充值");
    client.tap("cancleBtn");
    EXPECT_TRUE(shows("buyBtn"));
    EXPECT_EQ(told, 1);
}

TEST_F(Buying, WhatIsMissingIsBoughtAndUsedOnTheSpot)
{
    bool closed = false;
    const int energy = app.player().energy;
    addFastBuy(opener, {.type = Consts::FastGoodsTypeDefine::TYPE_ENERGY,
                        .use = useEnergy,
                        .closed = [&closed] { closed = true; }});
    client.passUntil([&] { return shows("buyBtn"); });
    client.pass(0.2);
    client.tap("buyBtn"); // the dearest comes first
    client.pass(1);
    EXPECT_LT(app.player().cash, diamonds);
    EXPECT_EQ(client.player().info().cash(), app.player().cash);
    client.tap("useBtn");
    client.pass(1);
    // The amounts depend on the goods on offer, so only the direction of change is checked, and
    // then that both sides agree.
    EXPECT_GT(app.player().energy, energy);
    EXPECT_EQ(client.player().info().energy(), app.player().energy);
    EXPECT_TRUE(client.get("buyBtn").visible());

    client.tap("buyBtn");
    client.pass(1);
    // Energy is filled on both sides, or client and server would disagree about whether the item
    // has any effect.
    client.player().mutable_info()->set_energy(fullEnergy);
    app.GameSession->getPlayerInfo().energy = fullEnergy;
    client.tap("useBtn");
    client.pass(1);
    EXPECT_TRUE(client.get("useBtn").visible()) << "nothing is used up for nothing";
    client.tap("ExitBtn");
    client.pass(0.1);
    EXPECT_FALSE(shows("ExitBtn"));
    EXPECT_TRUE(closed);
}

TEST_F(Buying, AMoodyPetIsFedFromTheNotice)
{
    constexpr int chick = 9001;
    // The pet is looked up anew on each call, so the readings before and after feeding do not rest
    // on an old pointer.
    const auto pet = [] { return app.GameSession->getPetInfo().getPet(chick); };
    bool changed = false;
    openShortage(opener, Shortage::noMood, chick, [&changed] { changed = true; });
    client.pass(0.2);
    client.tap("btnNoEnergyExit");
    EXPECT_TRUE(changed);
    client.pass(0.1);

    openShortage(opener, Shortage::noMood, chick);
    client.pass(0.2);
    client.tap("btnAddEnergy");
    client.passUntil([&] { return shows("buyBtn"); });
    client.pass(0.2);
    client.tap("buyBtn");
    client.pass(1);
    // Mood is read after buying and before using, so the rise can only come from the food.
    const int mood = pet()->mood;
    client.tap("useBtn");
    client.pass(1);
    EXPECT_GT(pet()->mood, mood);
    EXPECT_TRUE(client.get("buyBtn").visible()) << "the food is used up";
}
