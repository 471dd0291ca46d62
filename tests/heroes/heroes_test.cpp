/*
 * Changes line-ups by taps on the troupe screen and compares the result with what the rehearsal
 * server holds. Taps change only the screen's own choice; closing it sends the line-up, and the
 * tests wait until the screen has gone before they look at the server. The other tests cover the
 * line-up for the arena, a refusal, the stage that opened the screen, and the paging of the
 * candidates.
 */
#include "engine/Label.hpp"
#include "game/App.hpp"
#include "game/account/PlayerRequests.hpp"
#include "game/campaign/UIStageDetail.hpp"
#include "game/campaign/UIStageSelect.hpp"
#include "game/heroes/UITroupe.hpp"
#include "game/player/FormationData.hpp"
#include "game/player/PlayerPetInfo.hpp"
#include "rehearsal/Client.hpp"

#include <fmt/format.h>
#include <gtest/gtest.h>

namespace {

// Numbers start again on each page, and they shift when a card is taken into the line-up. The same
// number can therefore mean another hero after a tap.
Widget& card(const UITroupe& troupe, int number, int page = 0)
{
    return troupe.get<PageView>("candidates")
        .item(page)
        .get<Widget>(fmt::format("card_{}", number));
}

// The kind serves as the index of the page, so PVE and PVP have places with the same names on
// pages of their own.
Node& place(const UITroupe& troupe, int number, UITroupe::Kind kind = UITroupe::PVE)
{
    return troupe.get<PageView>("PageView_9").item(kind).get(fmt::format("place_{}", number));
}

// Turns the server's message into the type the game works with, so that whole line-ups can be
// compared at once.
LineUp held(const pb::FormationPB& lineUp)
{
    return FormationData::updataData(lineUp);
}

// As after a new start: all records come from the server.
void reload(Client& client)
{
    bool there = false;
    // The answer is written into a local variable, so this function may not return before it has
    // come. An answer of false would keep it waiting.
    PublicApi::Send_Player_Info({engine::forever, [&there](bool yes) { there = yes; }});
    client.passUntil([&there] { return there; });
}

TEST(LineUps, ChangedByTapsTheyAreTheServersWhenTheScreenHasClosed)
{
    Client client(
        player().withLevel(20).withHero(1004, 3).withHero(1006, 2).withPet(9002).withLineUp(
            {1001, 1002, 1003}, 9001));
    auto& troupe = client.open<UITroupe>();
    client.tap(place(troupe, 2));
    client.tap(card(troupe, 1)); // another pet, for which there is no place
    EXPECT_EQ("宠物阵型已满，不可以继续添加了", client.toast());
    client.tap(place(troupe, 5));
    client.tap(card(troupe, 2)); // pets come first
    // The free cards are now 9001, 9002, 1004, 1006 and 1002. Each tap takes the second and the
    // rest move up: 9002 goes to the pet's place, 1004 to place 2, 1006 to place 4, and 1002 finds
    // no room.
    client.tap(card(troupe, 2)); // then the best hero
    client.tap(card(troupe, 2));
    client.tap(card(troupe, 2));
    EXPECT_EQ("佣兵阵型已满，不可以继续添加了", client.toast());
    const LineUp chosen{9002, {{1001, 1}, {1004, 2}, {1003, 3}, {1006, 4}}};
    EXPECT_NE(chosen, held(client.player().formation().normal())) << "nothing is sent meanwhile";

    // Taken before the screen closes, to show that saving the normal line-up leaves the one for
    // the arena as it was.
    const LineUp arena = held(client.player().formation().arena());
    client.tap(troupe.get("close"));
    client.passUntil([&client] { return !client.shown<UITroupe>(); });
    EXPECT_EQ(chosen, held(client.player().formation().normal()));
    EXPECT_EQ(arena, held(client.player().formation().arena()));
    EXPECT_EQ(9002, app.GameSession->getMainPet()->pet_id);
    reload(client);
    EXPECT_EQ(chosen, app.GameSession->getFormationData().getNormalFormation());
}

TEST(LineUps, TheOneForTheArenaOpensAtItsLevelAndIsChangedByItself)
{
    // The last level without the arena's line-up and the first one with it.
    for (const int level : {14, 15}) {
        Client client(player().withLevel(level).withLineUp({1001, 1002}));
        auto& troupe = client.open<UITroupe>();
        client.tap(troupe.get("btn_fy"));
        client.pass(1);
        const bool open = level == 15;
        EXPECT_EQ(open ? "PVP阵型" : "PVE阵型", troupe.get<Label>("troupe_name").text());
        if (!open) continue;
        client.tap(place(troupe, 1, UITroupe::PVP));
        client.tap(troupe.get("close"));
        client.passUntil([&client] { return !client.shown<UITroupe>(); });
        // Hero 1002 keeps place 2 although place 1 is empty: the others don't move up.
        EXPECT_EQ((LineUp{{}, {{1002, 2}}}), held(client.player().formation().arena()));
        EXPECT_EQ((LineUp{{}, {{1001, 1}, {1002, 2}}}), held(client.player().formation().normal()));
    }
}

TEST(LineUps, TheStageThatOpenedTheScreenShowsWhoComesAlongNow)
{
    Client client(player().withLevel(12).withStage(10108).withLineUp({1001, 1002}));
    client.open<UIStageSelect>({.target = 10104});
    auto& stage = client.awaitScreen<UIStageDetail>();
    // The stage stays beneath the troupe screen, and the reference to it is used again after the
    // return.
    client.tap(stage.get("place_3"));
    auto& troupe = client.awaitScreen<UITroupe>();
    client.tap(place(troupe, 1));
    client.tap(troupe.get("returnBtn"));
    client.passUntil([&client] { return client.shown<UIStageDetail>() != nullptr; });
    EXPECT_FALSE(stage.get("member_1").visible());
    EXPECT_TRUE(stage.get("member_2").visible());
}

TEST(LineUps, ARefusedOneForTheArenaCanBeMended)
{
    Client client(player().withLevel(20).withHero(1004).withLineUp({1001}));
    auto& troupe = client.open<UITroupe>({.page = "PVP"});
    client.tap(card(troupe, 1));
    // Kept to give the server its heroes back, so that the second attempt differs from the first
    // in nothing else.
    const auto owned = client.player().info();
    client.player().mutable_info()->clear_slavelist(); // so that the server knows none of them
    client.tap(troupe.get("close"));
    client.pass(3);
    // Stops the test here if the screen has closed, as the taps below need it.
    ASSERT_TRUE(client.shown<UITroupe>());
    // The refused hero is not in the game's own records either, while the open screen still holds
    // the choice and sends it again.
    EXPECT_EQ(1u, app.GameSession->getFormationData().getArenaFormation().slave_type.size());

    *client.player().mutable_info() = owned;
    client.tap(troupe.get("close"));
    client.passUntil([&client] { return !client.shown<UITroupe>(); });
    EXPECT_EQ(2, client.player().formation().arena().formation_size());
}

TEST(LineUps, ThereIsAPageForEverybodyAndMore)
{
    struct Case
    {
        int heroes, pages;
    };
    // The 13th hero adds a page, yet 24 heroes have three, so the count is not just the number
    // divided by 12 and rounded up.
    for (const auto& [heroes, pages] : {Case{12, 1}, Case{13, 2}, Case{24, 3}}) {
        SamplePlayer sample = player().withLevel(20);
        for (int i = 1; i <= heroes; ++i) sample.withHero(1000 + i);
        Client client(sample);
        auto& troupe = client.open<UITroupe>();
        const auto owned = static_cast<int>(app.GameSession->getSlaves().size());
        // The page counts mean something only if the player owns exactly this many heroes.
        ASSERT_EQ(heroes, owned);
        EXPECT_EQ(pages, troupe.get<PageView>("candidates").count());
        EXPECT_EQ(pages > 1, troupe.get("paging").get("next").visible());
    }
}

} // namespace
