/*
 * Plays the campaign as a player would, from the map of stages to a fight or a sweep. Each test
 * sets up its own Client with a sample player, opens UIStageSelect and taps on from there, with
 * tapStage as the shared way from the map to a stage's details. Results are read from the screens
 * or from the player info in app.GameSession.
 */
#include "engine/Button.hpp"
#include "engine/Label.hpp"
#include "game/App.hpp"
#include "game/battle/BattleScene.hpp"
#include "game/campaign/Sweep.hpp"
#include "game/campaign/UIStageDetail.hpp"
#include "game/campaign/UIStageSelect.hpp"
#include "game/campaign/UISweepNum.hpp"
#include "game/campaign/UISweepResult.hpp"
#include "game/pieces/UIStageDetailNotice.hpp"
#include "game/player/PlayerInfo.hpp"
#include "rehearsal/Client.hpp"

#include <gtest/gtest.h>

namespace {

// Stages are counted from 1 here and buttons from 0, so stage 4 is button(3). The stage must be
// unlocked, since a locked one brings up no UIStageDetail.
UIStageDetail& tapStage(Client& client, UIStageSelect& map, int number)
{
    client.tap(map.getCurrentPage().button(number - 1));
    return client.awaitScreen<UIStageDetail>();
}

TEST(Campaign, ANewPlayerGoesFromTheCityToTheFirstFight)
{
    Client client(player());
    auto& map = client.open<UIStageSelect>();
    EXPECT_EQ("第一章 睡不着的菜地", map.get<Label>("txt_chapter").text());
    client.tap(map.getCurrentPage().button(1)); // still locked
    client.pass(1);
    EXPECT_FALSE(client.shown<UIStageDetail>());

    auto& stage = tapStage(client, map, 1);
    const int energy = app.GameSession->getPlayerInfo().energy;
    client.tap(stage.get("btn_begin"));
    client.passUntil([] { return dynamic_cast<BattleScene*>(loop().scenes.current()); });
    EXPECT_EQ(energy - 5, app.GameSession->getPlayerInfo().energy);
}

TEST(Campaign, TheMapLeadsThroughItsRowsAndBackToTheCity)
{
    Client client(player().withLevel(30).withStage(10319));
    auto& map = client.open<UIStageSelect>();
    // Each step starts where the one before it ended, so the order of the calls matters. The
    // button's name in the message tells which step failed.
    const auto goes = [&](const char* button, const char* chapter) {
        client.tap(map.get(button));
        client.pass(4);
        EXPECT_EQ(chapter, map.get<Label>("txt_chapter").text()) << button;
    };
    goes("btn_next", "第二章 不关灯的城市");
    goes("btn_playmode", "第二章 不关灯的城市·加班");
    goes("btn_prev", "第一章 睡不着的菜地·加辣");
    goes("btn_playmode", "第一章 睡不着的菜地");
    goes("Btn_down", "第一章 睡不着的理由");
    goes("Btn_up", "第一章 睡不着的菜地");
    goes("Btn_up", "第一章 云上游乐园");
    client.tap(map.get("btn_back"));
    client.pass(4);
    EXPECT_FALSE(client.shown<UIStageSelect>());
}

TEST(Campaign, WhoLacksEnergyIsToldSoInsteadOfFighting)
{
    // One less than the 5 that beginning this stage costs.
    Client client(player().withEnergy(4));
    auto& stage = tapStage(client, client.open<UIStageSelect>(), 1);
    client.tap(stage.get("btn_begin"));
    client.awaitScreen<UIStageDetailNotice>();
}

TEST(Campaign, ASweptStageFillsTheBag)
{
    Client client(player().withLevel(12).withStage(10108).withEnergy(100).withItem(150001, 7));
    auto& stage = tapStage(client, client.open<UIStageSelect>(), 4);
    client.tap(stage.get("btn_clean"));
    auto& picker = client.awaitScreen<UISweepNum>();
    // The count starts at 1, so four taps make it 5. Five sweeps at 5 energy each leave 75 of 100,
    // and 7 tickets become 2.
    for (int i = 1; i < 5; ++i) client.tap(picker.get("plus"));
    client.tap(picker.get("btnStartSweep"));
    auto& results = client.awaitScreen<UISweepResult>();

    const PlayerInfo& player = app.GameSession->getPlayerInfo();
    EXPECT_EQ(75, player.energy);
    EXPECT_EQ(2, sweepTickets());
    client.pass(6);
    client.tap(results.get("btn_again")); // as often as the two tickets that are left allow
    auto& again = client.awaitScreen<UISweepNum>();
    // Three taps would lead from 1 to 4, but the count stops at 2, although 75 energy would pay
    // for more.
    for (int i = 0; i < 3; ++i) client.tap(again.get("plus"));
    EXPECT_EQ("2", again.get<Label>("count_label").text());
}

} // namespace
