/*
 * Takes heroes through joining, rising by stars and drinking potions, and compares the game's
 * records with the server's after the changes. Helpers open the list and a hero's page, and close
 * the feast that follows a success. Prices, chances and refusals are checked with players who have
 * just enough or just too little. One test fills the soul slots without a hero's page, and the
 * last opens the message page from three places.
 */
#include "engine/Button.hpp"
#include "engine/Label.hpp"
#include "game/bag/UIBag.hpp"
#include "game/heroes/PlacedSouls.hpp"
#include "game/heroes/UISlaveMsg.hpp"
#include "game/heroes/UISlaveStar.hpp"
#include "game/heroes/UISlaveStarCongratulations.hpp"
#include "game/heroes/UISlaveUpExp.hpp"
#include "game/heroes/UISlaveUpStar.hpp"
#include "game/heroes/UITroupe.hpp"
#include "game/player/GameData.hpp"
#include "game/scenes/LoginScene.hpp"
#include "tests/SameRecords.hpp"

#include <fmt/format.h>

// Heroes join, rise by stars and grow by what they drink.

namespace {

constexpr int cook = 1001;
constexpr int doctor = 1024;
constexpr int peacemaker = 1031;
constexpr int farmer = 1010;
constexpr int smallPotion = 10001;
constexpr int largePotion = 10003;

// The souls of a hero are an item whose number follows from the hero's: 1010 gives 100010.
int soulOf(int hero)
{
    return 99000 + hero;
}

// The second after the tap gives the server's answer time to arrive and the screens time to
// change.
void tapAndWait(Client& client, const Node& widget)
{
    client.tap(widget);
    client.pass(1);
}

// Finds the row by the hero's number and scrolls to it, since a tap needs it in view. The rows
// must be there already, as the child is dereferenced unchecked.
Widget& row(UISlaveStar& list, int hero)
{
    auto& view = list.get<ScrollView>("ScrollView_11");
    auto& there = dynamic_cast<Widget&>(*view.content().childByTag(hero));
    view.setOffset(view.offsetToShow(there));
    return there;
}

UISlaveStar& openList(Client& client)
{
    auto& list = client.open<UISlaveStar>();
    client.pass(1); // one row a frame
    return list;
}

// Starts from the city's list each time, so the hero needs a row there, whether he has joined or
// not.
UISlaveUpStar& openHero(Client& client, int hero)
{
    client.tap(row(openList(client), hero));
    auto& page = client.awaitScreen<UISlaveUpStar>();
    client.pass(0.5);
    return page;
}

// Has to run after each success, because the feast lies over everything and would take the next
// tap.
void closeFeast(Client& client)
{
    client.awaitScreen<UISlaveStarCongratulations>();
    client.pass(0.5);
    client.tap("tx_img");
    client.passUntil([&] { return !client.shown<UISlaveStarCongratulations>(); });
}

} // namespace

TEST(Stars, AHeroJoinsRisesAndDrinksAndIsWhatTheServerHolds)
{
    Client client(player()
                      .withLevel(25)
                      .withCoins(10000)
                      .withItem(soulOf(farmer), 12)
                      .withItem(soulOf(doctor), 7)
                      .withItem(soulOf(peacemaker), 5)
                      .withItem(smallPotion, 3)
                      .withItem(largePotion, 60));
    auto& list = openList(client);
    client.tap(row(list, farmer).get("man_jiesuo"));
    closeFeast(client);
    EXPECT_FALSE(client.shown<UISlaveStar>()) << "the news belongs to the city";
    // The lines below dereference this card, so the test can't go on without it.
    ASSERT_TRUE(app.player().getSlaveCard(farmer));
    EXPECT_EQ(app.player().coin, 8000);
    expectWhatTheServerHolds(client);

    // Full slots of plain souls make it certain.
    auto& page = openHero(client, farmer);
    client.tap(page.get("btn_slave_debri_add"));
    // Joining took 2000 of the 10000 coins, and this star takes 5000 of the 8000 left, which makes
    // 3000.
    tapAndWait(client, page.get("upstar_coin"));
    closeFeast(client);
    EXPECT_TRUE(client.shown<UISlaveStar>());
    EXPECT_EQ(app.player().getSlaveCard(farmer)->star, 2);
    EXPECT_EQ(app.player().coin, 3000);
    expectWhatTheServerHolds(client);

    // As far as the main hero, but no further.
    client.tap(row(*client.shown<UISlaveStar>(), farmer));
    auto& feeding = client.awaitScreen<UISlaveUpStar>();
    client.pass(0.5);
    // Tells whether the potions were taken, which shows in the bar having closed. After a refusal
    // it is closed by hand, so that the next call can open it again.
    const auto drink = [&](int potion, int pieces) {
        client.tap(feeding.get("button_upexp"));
        auto& bar = client.awaitScreen<UISlaveUpExp>();
        client.pass(0.5);
        client.tap(bar.get(fmt::format("potion_{}", potion)));
        // The count starts at 0, so the number of taps is the number of potions: three taps use up
        // the three small ones.
        for (int i = 0; i < pieces; ++i) client.tap(bar.get("plus"));
        tapAndWait(client, bar.get("Button_58"));
        const bool drunk = !client.shown<UISlaveUpExp>();
        if (!drunk) tapAndWait(client, bar.get("close"));
        return drunk;
    };
    EXPECT_TRUE(drink(smallPotion, 3));
    EXPECT_EQ(app.player().itemNum(smallPotion), 0);
    EXPECT_TRUE(drink(largePotion, 2));
    const int level = app.player().getSlaveCard(farmer)->level;
    EXPECT_GT(level, 1);
    // These are all that is left of the 60 after two were drunk. The refusal must cost neither
    // potions nor levels, which the loop below relies on.
    EXPECT_FALSE(drink(largePotion, 58)) << "more than the main hero's level";
    EXPECT_EQ(app.player().getSlaveCard(farmer)->level, level);
    while (drink(largePotion, 1)) EXPECT_LE(app.player().getSlaveCard(farmer)->level, 25);
    // The loop went on one potion at a time until the first refusal, and that must not come before
    // the hero has the main hero's level.
    EXPECT_EQ(app.player().getSlaveCard(farmer)->level, 25);
    expectWhatTheServerHolds(client);
}

TEST(Stars, TheMainHeroDrinksNoMoreThanItsLastLevelTakes)
{
    Client client(player().withLevel(49).withItem(largePotion, 60));
    auto& list = openList(client);
    client.tap(list.get("hero_msg"));
    auto& page = client.awaitScreen<UISlaveUpStar>();
    client.pass(0.5);
    client.tap(page.get("button_upexp"));
    auto& bar = client.awaitScreen<UISlaveUpExp>();
    client.pass(0.5);
    client.tap(bar.get("potion_10003"));
    while (bar.get<Button>("plus").bright()) client.tap(bar.get("plus"));
    // The plus button goes dark when enough potions are chosen for level 50. Fewer than 60 shows
    // that the level stopped it and not the stock.
    const int needed = std::stoi(bar.get<Label>("count_label").text());
    EXPECT_LT(needed, 60);
    tapAndWait(client, bar.get("Button_58"));
    EXPECT_EQ(app.player().getMainCard().level, 50);
    EXPECT_EQ(app.player().itemNum(largePotion), 60 - needed);
    // At level 50 there is nothing left to drink for, so the button on the page beneath is off.
    EXPECT_FALSE(page.get<Button>("button_upexp").enabled());
    expectWhatTheServerHolds(client);
}

TEST(Stars, DiamondsStandForTheSoulsThatAreMissing)
{
    constexpr int singer = 1005;
    constexpr int onHerWay = 1020;
    Client client(player()
                      .withLevel(10)
                      .withDiamonds(400)
                      .withItem(soulOf(singer), 4)
                      .withItem(soulOf(onHerWay), 1));
    // A hero can have souls and a row and still not be ready to join. The refusal leaves the souls
    // alone, which is checked at the end.
    tapAndWait(client, openHero(client, onHerWay).get("upstar_cash"));
    EXPECT_EQ(client.toast(), "该英雄正在赶来银河系，现在无法激活");
    tapAndWait(client, client.get("close_all"));

    auto& page = openHero(client, singer);
    EXPECT_EQ(page.get("upstar_cash").get<Label>("price").text(), "290"); // 6 at 15, and 200
    tapAndWait(client, page.get("upstar_cash"));
    closeFeast(client);
    EXPECT_FALSE(client.shown<UISlaveStar>());
    // 400 less 290.
    EXPECT_EQ(app.player().cash, 110);
    EXPECT_TRUE(app.GameSession->getStarManager().getDebriList(soulOf(onHerWay)));
    // The four souls were used up with the diamonds, and an entry with none left is not kept.
    EXPECT_FALSE(app.GameSession->getStarManager().getDebriList(soulOf(singer)));
    expectWhatTheServerHolds(client);
}

TEST(Stars, AStarIsRefusedForOneReasonAfterTheOther)
{
    struct Case
    {
        int level, coins, diamonds, souls;
        const char* button;
        const char* toast;
    };
    // Each row meets what the rows before it asked for and fails at the next thing, mostly by one:
    // level 24 for 25, 4999 coins for 5000, 4 souls for 5, and 19 diamonds for 20. The order of
    // the rows is the order of the checks.
    for (const Case& one : {
             Case{24, 5000, 0, 5, "upstar_coin", "25级可解锁星级功能，请亲再努力一下呦"},
             Case{25, 4999, 0, 5, "upstar_coin", "金币不足"},
             Case{25, 5000, 0, 0, "upstar_coin", "有魂魄槽尚未填充"},
             Case{25, 5000, 0, 4, "upstar_coin", "有魂魄槽尚未补足"},
             Case{25, 5000, 19, 5, "upstar_cash", "钻石不足"},
         }) {
        Client client(player()
                          .withLevel(one.level)
                          .withCoins(one.coins)
                          .withDiamonds(one.diamonds)
                          .withItem(soulOf(doctor), 5)
                          .withItem(soulOf(peacemaker), one.souls));
        auto& page = openHero(client, cook);
        client.tap(page.get("btn_slave_debri_add"));
        tapAndWait(client, page.get(one.button));
        EXPECT_EQ(client.toast(), one.toast);
        // A refusal changes nothing, neither the star here nor anything the server holds.
        EXPECT_EQ(app.player().getSlaveCard(cook)->star, 1);
        expectWhatTheServerHolds(client);
    }
}

// As after an answer that was lost on the way, or on another device.
TEST(Stars, SoulsThatWereUsedUpUnheardAreGoneAfterTheNextLogin)
{
    Client client(player().withLevel(25).withItem(soulOf(farmer), 12).withItem(soulOf(doctor), 3));
    EXPECT_TRUE(row(openList(client), farmer).get("man_jiesuo").visible());
    // Taken from the server alone, so the game still believes in the 12 souls until it logs in
    // again.
    client.player().mutable_items()->erase(soulOf(farmer));
    client.loop().scenes.replace(createFirstScene());
    client.returnToCity();
    EXPECT_FALSE(row(openList(client), farmer).get("man_jiesuo").visible());
    expectWhatTheServerHolds(client);
}

TEST(Stars, SoulsArePickedByHandAndComeBackWithTheScreen)
{
    Client client(player().withLevel(25).withItem(soulOf(doctor), 12).withItem(soulOf(1015), 3));
    auto& page = openHero(client, cook);
    const auto price = [&page] { return page.get("upstar_cash").get<Label>("price").text(); };
    // With empty slots the price is 120: 20, and one diamond for each percent that is missing to
    // 100.
    EXPECT_EQ(price(), "120");
    client.tap(page.get("slave_debri_add_2").get("Button_584"));
    client.pass(0.5);
    client.tap(page.get("soul_1")); // the one with the most stars
    EXPECT_EQ(price(), "30");       // 3 of 30 percent each
    client.tap(page.get("soul_1"));
    // The second kind brings the chance above 100 percent, where nothing is missing any more and
    // the 20 remain.
    EXPECT_EQ(price(), "20");
    EXPECT_EQ(page.get("soul_1").get<Label>("cell_count").text(), "7/999") << "what is left of 12";
    client.tap(page.get("slave_debri_add_1").get("slave_debri_del"));
    // The first slot held the better souls although the second was tapped. Without them the five
    // others bring 50 percent, so 50 are missing and the price is 20 + 50.
    EXPECT_EQ(price(), "70");
    client.tap(page.get("soul_2"));
    EXPECT_EQ(client.toast(), "此魂魄已添加过，不可重复添加");
    tapAndWait(client, page.get("back"));
    // Five of the 12 were in a slot. Leaving the page without a star gives them back to the stock.
    EXPECT_EQ(app.GameSession->getStarManager().getDebriList(soulOf(doctor))->item.num, 12);
    EXPECT_TRUE(client.shown<UISlaveStar>());
}

TEST(Stars, OneKeyTakesTheBestThatAreNotAboveTheHero)
{
    Client client(player()
                      .withLevel(25)
                      .withHero(farmer, 2)
                      .withItem(soulOf(doctor), 30)
                      .withItem(soulOf(1015), 30) // three stars
                      .withItem(soulOf(1003), 2)  // two
                      .withItem(soulOf(1006), 9));
    openList(client);
    // The 2 is the number of the hero's stars. The souls of 1015 have three and are passed over,
    // although there are 30 of them.
    PlacedSouls souls(2);
    souls.akeyFill();
    ASSERT_EQ(souls.slots(), 3);
    EXPECT_EQ(souls.at(0)->item.item_id, soulOf(1006));
    // A slot takes 8 here, so one of the nine stays behind. The next slot gets just the two that
    // exist and is not filled up with another kind.
    EXPECT_EQ(souls.at(0)->item.num, 8);
    EXPECT_EQ(souls.at(1)->item.item_id, soulOf(1003));
    EXPECT_EQ(souls.at(2)->item.item_id, soulOf(doctor));
    // Two thirds of a percent are not lost on the way.
    EXPECT_EQ(souls.probability(), 117);
    EXPECT_EQ(souls.cashNum(), 60);
}

TEST(HeroPage, OpensFromTheListFromTheBagAndFromTheLineUp)
{
    Client client(player().withLevel(25).withHero(farmer, 3, 7).withWorn(1102));
    auto& list = openList(client);
    client.tap(row(list, farmer).get("att"));
    auto& page = client.awaitScreen<UISlaveMsg>();
    client.pass(0.5);
    // The row is looked up by stars and hero together, so the name and the text must be those of
    // the third star.
    const auto* const row = app.GameData->cards.find(define::Card::id(3, farmer));
    EXPECT_EQ(page.get<Label>("card_name").text(), row->card_name);
    EXPECT_EQ(page.get<Label>("content").text(), row->description);
    tapAndWait(client, page.get("back"));
    EXPECT_TRUE(client.shown<UISlaveStar>());

    // The back button left the list open beneath, so the reference from the start still holds.
    // After close_all below it no longer does.
    client.tap(list.get("hero_msg").get("msg"));
    auto& own = client.awaitScreen<UISlaveMsg>();
    client.pass(0.5);
    EXPECT_EQ(own.get<Label>("card_name").text(), app.player().nickname);
    EXPECT_TRUE(own.get("pan_skill_1").visible());
    EXPECT_NE(own.get<Label>("equip_add_1").text(), "");
    tapAndWait(client, own.get("close_all"));
    EXPECT_FALSE(client.shown<UISlaveStar>()) << "all is closed";

    // From the bag the way leads over the picture of the main hero, and from the line-up over the
    // button on a card.
    client.tap(client.open<UIBag>().get("Button_hero"));
    client.pass(0.5);
    client.tap("Image_hero_main");
    tapAndWait(client, client.awaitScreen<UISlaveMsg>().get("close_all"));
    client.tap(client.open<UITroupe>().get("card_1").get("btn_att"));
    client.awaitScreen<UISlaveMsg>();
}
