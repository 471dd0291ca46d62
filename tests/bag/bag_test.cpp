/*
 * Plays the bag, the smith, the picker of equipment and the shop's window as a player would, by
 * tapping widgets and letting time pass. A Client is built from a made-up player, a screen is
 * opened, and its widgets are found by name or, for the cells of the bag, by the id of the item.
 * What came of a tap is read from the app's own player and from what the screen shows. Where
 * something was bought, sold, used or worn, the server's records are compared as well, so a change
 * that stays on the client is noticed.
 */
#include "engine/Button.hpp"
#include "engine/Label.hpp"
#include "game/App.hpp"
#include "game/bag/UIBag.hpp"
#include "game/bag/UIBagExp.hpp"
#include "game/bag/UIEquipIntensify.hpp"
#include "game/bag/UIEquipWear.hpp"
#include "game/player/Bags.hpp"
#include "game/player/PlayerInfo.hpp"
#include "game/shop/UIShopBuyWin.hpp"
#include "tests/SameRecords.hpp"

namespace {

constexpr int stone = 50001;
// The main hero's occupation has no use for this one; it lies in the bag to show that the picker
// leaves it out.
constexpr int mageWand = 1302;

struct Bag : testing::Test
{
    // The cells carry the item's id as their tag, which is how one is found here. The result is
    // dereferenced at once, so the item has to be on the page that is open; a test changes the
    // page first where it must.
    static Widget& cell(UIBag& bag, int id)
    {
        return dynamic_cast<Widget&>(
            *bag.get<ScrollView>("ScrollView_item").content().childByTag(id));
    }
    // Using or selling needs an answer from the server, and the second that passes here gives it
    // time to arrive and the screen time to follow.
    static void tapAndWait(Client& client, const Node& widget)
    {
        client.tap(widget);
        client.pass(1);
    }
};

} // namespace

TEST_F(Bag, SellsAsManyAsWereChosenAndClosesUp)
{
    Client client(player().withItem(50001, 5).withItem(130001, 1).withItem(130002, 2));
    auto& bag = client.open<UIBag>();
    tapAndWait(client, bag.get("Button_item"));
    tapAndWait(client, cell(bag, 50001));
    // The number begins at one, so two presses make three, and of the five stones 5 - 3 = 2 are
    // left.
    client.tap("plus");
    client.tap("plus");
    tapAndWait(client, bag.get("Button_item_sell_0"));
    EXPECT_EQ(app.player().itemNum(50001), 2);
    EXPECT_EQ(cell(bag, 50001).get<Label>("cell_count").text(), "2");

    // The last one leaves its place to the next.
    const Vec2 place = cell(bag, 130001).position();
    // The position was copied beforehand, because the cell that had it goes away with its last
    // item.
    tapAndWait(client, cell(bag, 130001));
    tapAndWait(client, bag.get("Button_item_sell_0"));
    EXPECT_EQ(app.player().itemNum(130001), 0);
    EXPECT_EQ(cell(bag, 130002).position(), place);
    expectWhatTheServerHolds(client);
}

TEST_F(Bag, OpensAGiftAndShowsWhatWasInIt)
{
    Client client(player().withItem(70002, 2).withItem(50001, 5));
    auto& bag = client.open<UIBag>({.page = {}, .target = 70002}); // as a quest does
    client.pass(1);
    tapAndWait(client, cell(bag, 70002));
    client.tap("plus"); // one at a time
    // Although "plus" was pressed, a single gift is opened, so of two one is left. It holds twenty
    // stones, which makes 5 + 20 = 25, and something that had no cell before, 10001.
    tapAndWait(client, bag.get("Button_use_0"));
    EXPECT_EQ(app.player().itemNum(70002), 1);
    EXPECT_EQ(cell(bag, 50001).get<Label>("cell_count").text(), "25");
    EXPECT_TRUE(cell(bag, 10001).visible());
    expectWhatTheServerHolds(client);
}

TEST_F(Bag, TakesNoMoreEnergyOutThanFits)
{
    Client client(player().withItem(40001, 10).withEnergy(175));
    auto& bag = client.open<UIBag>();
    tapAndWait(client, bag.get("Button_item"));
    tapAndWait(client, cell(bag, 40001));
    // From one, two presses lead to three; the third press is refused with the toast and leaves
    // the number alone. Using three of ten then leaves seven.
    for (int press = 0; press < 3; ++press) client.tap("plus");
    EXPECT_EQ(client.toast(), "体力将会达到最大值,暂时无法增加");
    EXPECT_EQ(bag.get<Label>("count_label").text(), "3");
    tapAndWait(client, bag.get("Button_use_0"));
    EXPECT_EQ(app.player().itemNum(40001), 7);
    tapAndWait(client, cell(bag, 40001));
    client.tap("Button_use_0");
    EXPECT_EQ(client.toast(), "当前体力达到最大值");
    // The refusal must leave the item chosen and its panel open, as nothing has been used.
    EXPECT_TRUE(bag.get("Panel_sell").visible());
    expectWhatTheServerHolds(client);
}

TEST_F(Bag, FeedsExperienceUpToTheMainHero)
{
    Client client(player().withLevel(10).withHero(1003).withItem(10003, 3));
    auto& bag = client.open<UIBag>();
    tapAndWait(client, bag.get("Button_item"));
    // This item isn't used in the bag itself: the tap opens a screen of its own, which lies above
    // the bag, so both can be asked afterwards.
    client.tap(cell(bag, 10003));
    auto& feeding = client.awaitScreen<UIBagExp>();
    client.pass(0.5);
    tapAndWait(client, feeding.get("button_use"));
    // One of three is enough to lift the hero above level 10, and the bag beneath has to show the
    // two that are left without being opened again.
    EXPECT_GT(app.player().getMainCard().level, 10);
    EXPECT_EQ(cell(bag, 10003).get<Label>("cell_count").text(), "2");

    // More than the main hero's level is not to be had.
    client.tap(feeding.get("hero_bg_1"));
    while (feeding.get<Button>("button_use").enabled() &&
           feeding.get("exp_num").get<Button>("plus").bright())
        client.tap(feeding.get("exp_num").get("plus"));
    // The loop ends when "plus" goes dim or when there is nothing to confirm, so the button may be
    // dead by now. Either way the hero must not have passed the main hero.
    if (feeding.get<Button>("button_use").enabled()) tapAndWait(client, feeding.get("button_use"));
    EXPECT_LE(app.player().getSlaveCard(1003)->level, app.player().getMainCard().level);
    expectWhatTheServerHolds(client);
}

// --- What heroes wear

TEST_F(Bag, TheSmithSaysFromWhichLevelOnHeWorks)
{
    // Level 9 is one short of the 10 that the smith asks for. Coins and stones are plentiful, so
    // that the level alone can be the reason for the refusal.
    Client client(player().withLevel(9).withCoins(1000000).withItem(stone, 900));
    tapAndWait(client, client.open<UIEquipIntensify>().get("Button_Intensify"));
    EXPECT_EQ(client.toast(), "10级可解锁装备强化，请亲再努力一下呦");
    EXPECT_EQ(app.player().itemNum(stone), 900);
}

TEST_F(Bag, DressesStrengthensAndUndressesTheHero)
{
    constexpr int hammer = 1102;
    Client client(player()
                      .withLevel(12)
                      .withCoins(1000000)
                      .withItem(stone, 900)
                      .withEquipment(hammer)
                      .withEquipment(mageWand));
    auto& screen = client.open<UIEquipIntensify>();
    tapAndWait(client, screen.get("slot_1").get("Image_remove")); // what everybody begins with
    // With the slot empty there is nothing to strengthen, and the button has to say so.
    EXPECT_FALSE(screen.get<Button>("Button_Intensify").enabled());

    // Only what the hero's own occupation uses is offered.
    client.tap(screen.get("slot_1").get("Image_add"));
    auto& picker = client.awaitScreen<UIEquipWear>();
    client.pass(0.5);
    // Two are offered: the piece just taken off and the hammer. The wand lies in the bag as well
    // and must be missing here.
    EXPECT_EQ(picker.get<ScrollView>("ScrollView_240").content().children().size(), 2u);
    tapAndWait(client, *picker.get<ScrollView>("ScrollView_240").content().children().front());
    // An ASSERT, because the lines below read the first worn piece by its index and need one to be
    // there.
    ASSERT_EQ(app.player().getMainCard().getWornByType().size(), 1u);
    expectWhatTheServerHolds(client);

    client.tap(screen.get("slot_2").get("Image_add"));
    EXPECT_EQ(client.toast(), "包裹里没有相应装备");

    // As far as the hero itself.
    for (int tries = 0; tries < 30 && app.player().getMainCard().getWornByType()[0].level < 12;
         ++tries)
        tapAndWait(client, screen.get("Button_Intensify_auto"));
    // The loop stops after thirty tries, so a smith who gets nowhere fails here instead of keeping
    // the test running for good.
    EXPECT_EQ(app.player().getMainCard().getWornByType()[0].level, 12);
    tapAndWait(client, screen.get("Button_Intensify"));
    EXPECT_EQ(client.toast(), "装备等级不能超过角色等级！");
    EXPECT_TRUE(screen.get<Button>("Button_Intensify").enabled());
    expectWhatTheServerHolds(client);

    tapAndWait(client, screen.get("slot_1").get("Image_remove"));
    EXPECT_TRUE(app.player().getMainCard().getWornByType().empty());
    EXPECT_FALSE(screen.get<Button>("Button_Intensify").enabled());
    expectWhatTheServerHolds(client);
    tapAndWait(client, screen.get("Button_close"));

    auto& bag = client.open<UIBag>();
    const int coins = app.player().coin;
    tapAndWait(client, bag.get("Button_eqp"));
    tapAndWait(client, cell(bag, hammer));
    tapAndWait(client, bag.get("Button_item_sell_0"));
    EXPECT_GT(app.player().coin, coins);
    // Three pieces were in the bag after undressing, and with the hammer sold the first weapon and
    // the wand remain.
    EXPECT_EQ(app.player().getEquipListNum(), 2);
    expectWhatTheServerHolds(client);
}

TEST_F(Bag, SaysFromWhichLevelOnSomethingCanBeWorn)
{
    constexpr int coolRobe = 2103, cheapShirt = 2101;
    Client client(player().withLevel(12).withEquipment(coolRobe));
    auto& screen = client.open<UIEquipIntensify>();
    auto& plus = screen.get("slot_2").get<Button>("Image_add");
    // Grey means that nothing in the bag fits yet, but the button still answers: the picker opens
    // and tells the level that is needed.
    EXPECT_EQ(plus.look(), Look::grey);
    client.tap(plus);
    auto* picker = &client.awaitScreen<UIEquipWear>();
    client.pass(0.5);
    // Holds the pointer by reference, so after the second picker has been assigned to it the same
    // function looks into that one. The list mustn't be empty.
    const auto first = [&picker]() -> Widget& {
        const auto& cells = picker->get<ScrollView>("ScrollView_240").content().children();
        return dynamic_cast<Widget&>(*cells.front());
    };
    EXPECT_EQ(first().get<Label>("needed_level").text(), "18级可穿");
    tapAndWait(client, first());
    EXPECT_EQ(client.toast(), "18级才能穿，这位英雄现在12级");
    // The weapon that everybody begins with may be worn, so one piece is allowed; the robe would
    // be the second.
    EXPECT_TRUE(app.player().getMainCard().getWornByType().size() < 2);
    client.tap(picker->get("panal_Button_close"));

    // The robe is given before the shirt, so finding the shirt in front shows that the picker
    // sorts by what can be worn and not by when it came.
    client.enterCity(player().withLevel(12).withEquipment(coolRobe).withEquipment(cheapShirt));
    auto& again = client.open<UIEquipIntensify>();
    EXPECT_EQ(again.get("slot_2").get<Button>("Image_add").look(), Look::plain);
    client.tap(again.get("slot_2").get("Image_add"));
    picker = &client.awaitScreen<UIEquipWear>();
    client.pass(0.5);
    EXPECT_EQ(first().get<Label>("needed_level").text(), "1级可穿") << "what fits comes first";
    EXPECT_TRUE(first().get<Label>("gain_1").text().starts_with("血 +"));
}

TEST_F(Bag, SellsTheStonesThatTheSmithLacks)
{
    Client client(player().withLevel(12).withCoins(1000000).withDiamonds(1000).withWorn(1102));
    auto& screen = client.open<UIEquipIntensify>();
    client.tap(screen.get("Button_Intensify"));
    auto& window = client.awaitScreen<UIShopBuyWin>();
    client.pass(0.5);
    tapAndWait(client, window.get("buyBtn"));
    const int bought = app.player().itemNum(stone);
    EXPECT_GT(bought, 0);
    tapAndWait(client, screen.get("Button_Intensify"));
    // Nothing is left over, so the window has offered just as many stones as one strengthening
    // takes.
    EXPECT_EQ(app.player().itemNum(stone), 0);
    expectWhatTheServerHolds(client);
}

TEST_F(Bag, ShowsEveryHeroWithWhatItWears)
{
    Client client(player().withLevel(12).withWorn(1102).withHero(1003).withWorn(1201, 3, 1003));
    auto& screen = client.open<UIEquipIntensify>();
    const std::string own = screen.get<Label>("focus_name").text();
    while (screen.get("Button_HR").visible()) tapAndWait(client, screen.get("Button_HR"));
    // The button to the right hides at the last hero, which ends the loop above; that one isn't
    // the player himself.
    EXPECT_NE(screen.get<Label>("Label_hero_name").text(), app.player().nickname);
    tapAndWait(client, screen.get("Button_close"));

    // It opens again where it was left.
    const int left = app.GameSession->getcardBag().lastcardType;
    auto& again = client.open<UIEquipIntensify>();
    EXPECT_EQ(again.get<Label>("Label_hero_name").text(),
              app.player().getSlaveCard(left)->define.card_name);
    while (again.get("Button_HL").visible()) tapAndWait(client, again.get("Button_HL"));
    EXPECT_EQ(again.get<Label>("focus_name").text(), own);
}
