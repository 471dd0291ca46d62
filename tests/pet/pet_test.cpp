/*
 * Plays the pet screens through a rehearsal client, from summoning and feeding to training and
 * following. A test describes a player, opens a screen, taps or holds widgets by name and lets
 * time pass for the answer. It then compares what the labels show with client.player(), the record
 * on the server's side, and difference() checks that the session in app agrees with that server.
 * Changes made to client.player() by hand have to come before the screen that should show them is
 * opened.
 */
#include "engine/Button.hpp"
#include "engine/Label.hpp"
#include "engine/Loop.hpp"
#include "game/App.hpp"
#include "game/city/CityMap.hpp"
#include "game/city/MainScene.hpp"
#include "game/guide/Guides.hpp"
#include "game/pet/UIPet.hpp"
#include "game/pet/UIPetDetaile.hpp"
#include "game/pet/UIPetSkillUp.hpp"
#include "game/player/Follower.hpp"
#include "game/player/GameData.hpp"
#include "game/player/PetInfo.hpp"
#include "game/player/PlayerInfo.hpp"
#include "game/role/PetSprite.hpp"
#include "game/shop/UIShopBuyWin.hpp"
#include "rehearsal/Balance.hpp"
#include "rehearsal/Client.hpp"

#include <gtest/gtest.h>

#include <algorithm>
#include <cmath>

using engine::Label;

namespace {

// place narrows the search, which matters in a page view, where each page has labels of the same
// names.
std::string text(engine::Node& place, const char* label)
{
    return place.get<Label>(label).text();
}

// Presses the middle of the button and keeps the finger there. The short pass at the end lets the
// release take effect before the caller reads a label.
void hold(Client& client, engine::Node& button, double seconds)
{
    const Rect place = placeOn(client.scene(), button);
    const Vec2 finger{place.x + place.width / 2, place.y + place.height / 2};
    client.loop().touches.began(0, finger);
    client.pass(seconds);
    client.loop().touches.ended(0, finger);
    client.pass(0.05);
}

// Empty when the client's record and the server's agree. Call it after enough time for an answer,
// or a change under way counts as a difference.
std::string difference(Client& client)
{
    return differenceOf(app.GameSession->getPlayerInfo(), client.server());
}

// Goes the way of a player, by the pet's button in the meadow, so the pages open at that pet.
UIPetDetaile& openPages(Client& client, const char* pet)
{
    client.tap(client.open<UIPet>().get(pet));
    return client.awaitScreen<UIPetDetaile>();
}

} // namespace

TEST(Pets, AHeldMaterialGrowsFasterAndTheCallBringsAPetThatFollows)
{
    Client client(player().withLevel(12).withItem(130002, 100));
    auto& meadow = client.open<UIPet>();
    auto& wood = meadow.get("Button_2");
    // The steps 1 + 2 + 3 + 4 make 10, which leaves 90 of the 100 pieces.
    hold(client, wood, 0.35);
    EXPECT_EQ(text(wood, "count"), "90/100") << "1, 2, 3 and, as it is let go, 4";
    EXPECT_EQ(text(meadow, "Label_summon"), "10/88");
    client.tap(wood);
    EXPECT_EQ(text(meadow, "Label_summon"), "11/88") << "each press begins with one";
    client.tap(meadow.get("Button_summon"));
    // The pieces laid in are counted on the screen alone. The server still has all 100 until a
    // call is made.
    EXPECT_EQ(client.player().items().at(130002), 100) << "not enough yet";

    // Held long enough to hit the limit: 77 more pieces join the 11 and fill the 88, and the
    // growing steps must not overshoot. 100 - 88 leaves 12.
    hold(client, wood, 3);
    EXPECT_EQ(text(wood, "count"), "12/100");
    client.tap(meadow.get("Button_summon"));
    client.pass(0.5);
    ASSERT_EQ(client.player().info().petlist_size(), 1) << "the first always comes";
    const int pet = client.player().info().petlist(0).pet_id();
    EXPECT_TRUE(meadow.get("Panel_success").visible());
    EXPECT_EQ(client.player().items().at(130002), 12);
    EXPECT_EQ(difference(client), "");

    client.tap(meadow.get("Button_getpet"));
    client.tap(meadow.get("Button_close"));
    client.pass(0.5);
    ASSERT_TRUE(followingPet());
    EXPECT_EQ(followingPet()->pet_id, pet);
    // The session says who follows; this checks that a figure for it really stands on the map.
    const auto& city = MainScene::running()->map().children();
    EXPECT_TRUE(std::ranges::any_of(city, [](const auto& one) {
        return dynamic_cast<const PetSprite*>(one.get());
    })) << "behind the hero";
}

TEST(Pets, ACallThatNobodyCanHearCostsNothing)
{
    // These two are all that belong to metal.
    Client client(player().withLevel(12).withPet(9001).withPet(9006).withItem(130001, 88));
    auto& meadow = client.open<UIPet>();
    hold(client, meadow.get("Button_1"), 3);
    client.tap(meadow.get("Button_summon"));
    client.pass(0.5);
    // The hold had filled the call. Back at 0 of 88, the pieces are free again, and the server has
    // not taken any.
    EXPECT_EQ(text(meadow, "Label_summon"), "0/88");
    EXPECT_FALSE(meadow.get("Panel_failed").visible());
    EXPECT_EQ(client.player().items().at(130001), 88);
    EXPECT_EQ(difference(client), "");
}

TEST(Pets, WhoeverMixesElementsIsNotAlwaysHeard)
{
    Client client(player()
                      .withLevel(12)
                      .withPet(9001)
                      .withItem(130002, 210)
                      .withItem(130003, 203)
                      .withItem(130004, 203));
    auto& meadow = client.open<UIPet>();
    // How many calls succeed is left open, so the loop runs until one fails. The assertion ends
    // the test if seven calls go by without a failure.
    for (int calls = 0; !meadow.get("Panel_failed").visible(); ++calls) {
        ASSERT_LT(calls, 7);
        // The panel of the last success has to be closed before the next call can be filled.
        if (meadow.get("Panel_success").visible()) client.tap(meadow.get("Button_getpet"));
        for (const char* const button : {"Button_2", "Button_3", "Button_4"})
            for (int tap = 0; tap < 30; ++tap) client.tap(meadow.get(button));
        EXPECT_EQ(text(meadow, "Label_summon"), "88/88");
        client.tap(meadow.get("Button_summon"));
        client.pass(0.5);
        // Checked after failures as well: a call that nobody hears costs its pieces on both sides
        // alike.
        EXPECT_EQ(difference(client), "");
    }
    client.tap(meadow.get("Button_closefailed"));
    EXPECT_EQ(text(meadow, "Label_summon"), "0/88");
}

TEST(Pets, FoodCheersUpAndCanBeBought)
{
    Client client(player().withLevel(12).withPet(9001).withItem(140001, 1));
    // Below 100 the timer for the next point shows. One meal adds 20, and the resulting 110 is
    // above the mark, so the timer has to go.
    client.player().mutable_info()->mutable_petlist(0)->set_mood(90);
    auto& pages = openPages(client, "btn_pet_9001");
    EXPECT_EQ(text(pages, "Label_feeling_num"), "90");
    EXPECT_TRUE(pages.get("Label_timer").visible());
    client.tap(pages.get("Button_add20"));
    client.pass(0.5);
    EXPECT_EQ(text(pages, "Label_feeling_num"), "110");
    EXPECT_FALSE(pages.get("Label_timer").visible());
    EXPECT_EQ(client.player().info().petlist(0).mood(), 110);
    EXPECT_EQ(difference(client), "");
    // The only piece of food is eaten, so the same button now leads to the shop window.
    client.tap(pages.get("Button_add20"));
    client.awaitScreen<UIShopBuyWin>();
}

TEST(Pets, MoodsRecoverWhileOneLooksOn)
{
    Client client(player().withLevel(12).withPet(9001).withPet(9003));
    auto& pets = *client.player().mutable_info()->mutable_petlist();
    // The recovery time is in minutes. With one of 5 minutes, for example, the last update would
    // be set 296 seconds back, so that the next point falls due in 4 seconds, inside the 6 that
    // pass below.
    for (int i = 0; i < 2; ++i) { // the next point is due in a moment
        const auto& row = app.GameData->pets.get(define::Pet::key(1, pets[i].pet_id()));
        pets[i].set_mood(98 + i);
        pets[i].set_mood_update_time(
            static_cast<int>(client.server().now() + 4 - std::lround(row.mood_recovery_time * 60)));
    }
    auto& view = openPages(client, "btn_pet_9001").get<engine::PageView>("PageView_82");
    // One point each: 98 becomes 99 and its timer starts over for the next, while 99 becomes 100
    // and needs no timer any more.
    client.pass(6);
    EXPECT_EQ(text(view.item(0), "Label_feeling_num"), "99");
    EXPECT_TRUE(view.item(0).get("Label_timer").visible());
    EXPECT_NE(text(view.item(0), "Label_timer"), "00:00");
    EXPECT_EQ(text(view.item(1), "Label_feeling_num"), "100");
    EXPECT_FALSE(view.item(1).get("Label_timer").visible());
    // The session has to follow too, not just the label.
    EXPECT_EQ(app.GameSession->getPetInfo().getPet(9003)->mood, 100);
}

TEST(Pets, TrainingTakesWhatTheServerNames)
{
    Client client(player().withLevel(30).withPet(9001).withCoins(500000));
    client.player().mutable_info()->mutable_petlist(0)->set_level(30);
    auto& pages = openPages(client, "btn_pet_9001");
    client.tap(pages.get("Image_skill_1"));
    auto& lesson = client.awaitScreen<UIPetSkillUp>();
    const int before = client.player().info().coin();
    client.tap(lesson.get("Button_level_up"));
    client.pass(1);
    EXPECT_EQ(client.player().info().petlist(0).active_skill().level(), 2);
    // The price is left to the server, so only the direction is checked here; difference() below
    // makes sure that the client booked the same amount.
    EXPECT_LT(client.player().info().coin(), before);
    EXPECT_EQ(client.toast(), "升级成功");
    EXPECT_EQ(text(lesson, "Label_level_number"), "2");
    // The page underneath was opened before the lesson and has to be brought up to date as well.
    EXPECT_EQ(text(pages.get("Image_skill_1"), "Label_skillLV"), "2级");
    EXPECT_EQ(difference(client), "");

    // What it does for its master is inborn; back on the first, the lesson goes on.
    client.tap(lesson.get("Panel_skill_2"));
    EXPECT_FALSE(lesson.get<engine::Button>("Button_level_up").enabled());
    EXPECT_EQ(text(lesson, "Label_cost_number"), "");
    client.tap(lesson.get("Panel_skill_1"));
    EXPECT_TRUE(lesson.get<engine::Button>("Button_level_up").enabled());

    // A pet of level 30 might not be allowed every lesson, so it is raised before the skill is
    // trained to its limit. Each round waits a second for the answer, because the loop reads the
    // server's record.
    client.player().mutable_info()->mutable_petlist(0)->set_level(100);
    while (client.player().info().petlist(0).active_skill().level() < limit::skillLevel) {
        client.tap(lesson.get("Button_level_up"));
        client.pass(1);
    }
    EXPECT_FALSE(lesson.get<engine::Button>("Button_level_up").enabled());
    EXPECT_FALSE(lesson.get("Panel_skill_1").get("Image_arrow").visible());
}

// 9001 stands in the line-up and 9003 does not. No fight has been fought, so the status has to
// come from the line-up itself.
TEST(Pets, WhoeverIsInTheLineUpFightsEvenBeforeTheFirstFight)
{
    Client client(player().withLevel(12).withLineUp({1001}, 9001).withPet(9003));
    auto& view = openPages(client, "btn_pet_9001").get<engine::PageView>("PageView_82");
    EXPECT_EQ(text(view.item(0), "Label_status"), "出战");
    EXPECT_EQ(text(view.item(1), "Label_status"), "未出战");
}

TEST(Pets, OneFollowsAtMost)
{
    Client client(player().withLevel(12).withPet(9001).withPet(9003));
    auto& pages = openPages(client, "btn_pet_9003");
    auto& view = pages.get<engine::PageView>("PageView_82");
    // Pages follow the order of the pet list, so 9003, the second, is page 1.
    EXPECT_EQ(view.currentPage(), 1);
    engine::Node& button = view.item(1).get("Button_pet_follow_state");
    client.tap(button);
    ASSERT_TRUE(followingPet());
    EXPECT_EQ(followingPet()->pet_id, 9003);
    // The same button sends the pet away again, and then nobody follows, not even the other pet.
    client.tap(button);
    EXPECT_FALSE(followingPet());
}

TEST(Pets, WhoeverCannotPayForALessonLearnsNothing)
{
    Client client(player().withLevel(30).withPet(9001).withCoins(10));
    client.player().mutable_info()->mutable_petlist(0)->set_level(30);
    auto& pages = openPages(client, "btn_pet_9001");
    client.tap(pages.get("Image_skill_1"));
    auto& lesson = client.awaitScreen<UIPetSkillUp>();
    client.tap(lesson.get("Button_level_up"));
    client.pass(1);
    EXPECT_EQ(text(lesson, "Label_level_number"), "1");
    // The button stays usable, and neither level nor coins may have been changed in advance on the
    // client.
    EXPECT_TRUE(lesson.get<engine::Button>("Button_level_up").enabled());
    EXPECT_EQ(app.GameSession->getPlayerInfo().coin, 10);
    EXPECT_EQ(difference(client), "");
}
