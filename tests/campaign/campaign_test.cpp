/*
 * Plays the campaign by tapping through it: the map and its stages, sweeps, the endless night and
 * the cities of hell. A test describes a player, opens a screen or starts a fight, taps buttons by
 * name and lets time pass. The client's copy of the player in app.GameSession and the server's
 * record in client.player() are separate, so tests change the one or the other and check that they
 * come together again. Helpers that several tests need, such as tapStage() and win(), stand among
 * them.
 */
#include "Heaven.pb.h"
#include "engine/Button.hpp"
#include "engine/Label.hpp"
#include "game/App.hpp"
#include "game/account/PlayerRequests.hpp"
#include "game/battle/BattleScene.hpp"
#include "game/campaign/CampaignRequests.hpp"
#include "game/campaign/PveManager.hpp"
#include "game/campaign/StageGuide.hpp"
#include "game/campaign/Sweep.hpp"
#include "game/campaign/UIHellStage.hpp"
#include "game/campaign/UIHellTroupe.hpp"
#include "game/campaign/UIMoonPlace.hpp"
#include "game/campaign/UIStageDetail.hpp"
#include "game/campaign/UIStageDetailNotice.hpp"
#include "game/campaign/UIStageSelect.hpp"
#include "game/campaign/UIStageUnlock.hpp"
#include "game/campaign/UISweepNum.hpp"
#include "game/campaign/UISweepResult.hpp"
#include "game/guide/Guides.hpp"
#include "game/heroes/UITroupe.hpp"
#include "game/hud/UIBattleResult.hpp"
#include "game/player/GameData.hpp"
#include "game/player/PetInfo.hpp"
#include "game/player/PlayerInfo.hpp"
#include "game/scenes/GameScene.hpp"
#include "game/scenes/LoginScene.hpp"
#include "game/shop/UIShopFastBuy.hpp"
#include "rehearsal/Fight.hpp"
#include "rehearsal/LocalSender.hpp"
#include "rules/Api.hpp"
#include "server/Time.hpp"
#include "server/heroes.hpp"
#include "tests/StayUpLate.hpp"

#include <gtest/gtest.h>

namespace {

// Stages are numbered from 1 as on the map, while the page's buttons count from 0. Waits for the
// popup, so it is only for stages that are open.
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
    // The hint about what a locked stage takes hangs on the map under the tag 1.
    ASSERT_TRUE(map.childByTag(1)) << "what it takes can be read";
    EXPECT_EQ("先通关：1-1 " + app.GameData->sections.get(10101).section_name,
              map.childByTag(1)->get<Label>("label_unlock").text());

    tapStage(client, map, 1);
    client.tap({60, 60}); // beside the popup
    client.pass(1);
    EXPECT_FALSE(client.shown<UIStageDetail>());
    auto& stage = tapStage(client, map, 1);
    // Copied before the fight begins, because the session's value changes with the start. The
    // first stage costs 5.
    const int energy = app.GameSession->getPlayerInfo().energy;
    client.tap(stage.get("btn_begin"));
    client.passUntil([] { return dynamic_cast<BattleScene*>(loop().scenes.current()); });
    EXPECT_EQ(energy - 5, app.GameSession->getPlayerInfo().energy);
}

TEST(Campaign, TheMapLeadsThroughItsRowsAndBackToTheCity)
{
    Client client(player().withLevel(30).withStage(10319));
    auto& map = client.open<UIStageSelect>();
    // Four seconds let the map finish sliding. Each call starts from where the one before ended,
    // so the order of the calls below matters.
    const auto goes = [&](const char* button, const char* chapter) {
        client.tap(map.get(button));
        client.pass(4);
        EXPECT_EQ(chapter, map.get<Label>("txt_chapter").text()) << button;
    };
    client.loop().touches.began(0, {900, 300});
    // The finger moves left in small steps with a little time between them, as a real swipe does,
    // and brings the next chapter.
    for (float x = 880; x > 100; x -= 40) {
        client.loop().touches.moved(0, {x, 300});
        client.pass(0.02);
    }
    client.loop().touches.ended(0, {100, 300});
    client.pass(1);
    EXPECT_EQ("第二章 不关灯的城市", map.get<Label>("txt_chapter").text()) << "by a swipe";
    goes("btn_prev", "第一章 睡不着的菜地");
    goes("btn_next", "第二章 不关灯的城市");
    goes("btn_playmode", "第二章 不关灯的城市·加班");
    // Turning the page keeps the harder mode, and the mode button keeps the chapter. The rows
    // above and below are reached with the buttons for up and down.
    goes("btn_prev", "第一章 睡不着的菜地·加辣");
    goes("btn_playmode", "第一章 睡不着的菜地");
    goes("Btn_down", "第一章 睡不着的理由");
    goes("Btn_up", "第一章 睡不着的菜地");
    goes("Btn_up", "第一章 云上游乐园");
    client.tap(map.get("btn_back"));
    client.pass(4);
    EXPECT_FALSE(client.shown<UIStageSelect>());
}

TEST(Campaign, APlaceThatSlidesOutOfViewCanBePressed)
{
    Client client(player().withLevel(30).withStage(10319));
    auto& map = client.open<UIStageSelect>();
    const Button& place = map.getCurrentPage().button(7);
    client.loop().touches.began(0, {900, 300});
    // Drags the map 200 to the left, which brings the eighth place into view.
    for (const float x : {860.f, 780.f, 700.f}) {
        client.pass(0.02);
        client.loop().touches.moved(0, {x, 300});
    }
    client.loop().touches.ended(0, {700, 300});
    // The tap follows almost at once, while the map may still be coming to rest.
    client.pass(0.05);
    // The number of failures has to be the same after the tap, which tests that the place can
    // really be reached.
    const int before = failures();
    client.tap(place);
    EXPECT_EQ(before, failures());
}

// Fights the stage whose popup is open, with real blows, to its last word.
void win(Client& client)
{
    client.tap("btn_begin");
    client.passUntil([] { return dynamic_cast<BattleScene*>(loop().scenes.current()); });
    // The story may interrupt the fight at different moments, so its button is looked for again
    // and again until the result is there.
    while (!client.shown<UIBattleResult>()) {
        client.pass(0.2);
        if (client.scene().find("nextBtn")) client.tap("nextBtn"); // the story
    }
    ASSERT_TRUE(dynamic_cast<BattleScene&>(client.scene()).outcome()->won);
    client.pass(0.6);
    // Tapped by position, as by a player who is still busy with his skills when the result
    // appears. So soon the button must not react yet; the three seconds afterwards make it ready
    // for the caller.
    client.tap(placeOn(client.scene(), client.scene().get("btn_next")).middle());
    EXPECT_EQ("BattleScene", client.scene().name()) << "that was meant for a skill";
    client.pass(3);
}

TEST(Campaign, OneStageLeadsToTheNextAndTheLastOneToTheNextChapter)
{
    Client client(player()
                      .withLevel(50)
                      .withEnergy(200)
                      .withHero(1001, 5, 50)
                      .withHero(1002, 5, 50)
                      .withLineUp({1001, 1002}));
    tapStage(client, client.open<UIStageSelect>(), 1);
    // Eighteen victories, 10101 to 10118, and each leads to the popup of the following stage. The
    // nineteenth is the last of the chapter and is won separately below.
    for (int section = 10101; section < 10119; ++section) {
        win(client);
        client.tap("btn_next");
        client.passUntilScene("MainScene");
        client.awaitScreen<UIStageDetail>();
    }
    EXPECT_EQ("睡不着的菜地-座山虎的枕头", client.get<Label>("txt_title").text());
    // After this victory the way leads on into the second chapter, whose first stage is fought
    // next.
    win(client);
    client.tap("btn_next");
    client.passUntilScene("MainScene");
    client.awaitScreen<UIStageDetail>();
    win(client);
    client.tap("btn_back");
    client.passUntilScene("MainScene");
    auto& map = client.awaitScreen<UIStageSelect>(); // where he came from
    EXPECT_EQ("audio/battle_daditu.mp3", loop().sound.music());
    EXPECT_EQ("第二章 不关灯的城市", map.get<Label>("txt_chapter").text());
}

TEST(Campaign, WhoLacksEnergyBuysSomeOnTheSpotAndFights)
{
    // One point short of the 5 that the first stage costs, with diamonds enough to buy more.
    Client client(player().withEnergy(4).withDiamonds(200));
    auto& stage = tapStage(client, client.open<UIStageSelect>(), 1);
    client.tap(stage.get("btn_begin"));
    client.tap(client.awaitScreen<UIStageDetailNotice>().get("btnAddEnergy"));
    auto& strip = client.awaitScreen<UIShopFastBuy>();
    // Buying only puts the goods in the bag. Using them is what raises the energy.
    for (const char* const button : {"buyBtn", "useBtn"}) {
        client.tap(strip.get(button));
        client.pass(1);
    }
    const PlayerInfo& me = app.GameSession->getPlayerInfo();
    // What the client shows has to be what the server has booked, not a guess of its own.
    EXPECT_EQ(client.player().info().energy(), me.energy);
    EXPECT_GT(me.energy, 4);
    EXPECT_LT(me.cash, 200);
    client.tap(strip.get("ExitBtn"));
    client.tap(stage.get("btn_begin"));
    client.passUntil([] { return dynamic_cast<BattleScene*>(loop().scenes.current()); });
}

TEST(Campaign, ASweptStageFillsTheBag)
{
    Client client(player().withLevel(12).withStage(10108).withEnergy(100).withItem(150001, 7));
    auto& stage = tapStage(client, client.open<UIStageSelect>(), 4);
    client.tap(stage.get("btn_clean"));
    auto& picker = client.awaitScreen<UISweepNum>();
    // The picker starts at one, so four taps make five sweeps. They take 25 of the 100 energy and
    // 5 of the 7 tickets.
    for (int i = 1; i < 5; ++i) client.tap(picker.get("plus"));
    client.tap(picker.get("btnStartSweep"));
    auto& results = client.awaitScreen<UISweepResult>();

    const PlayerInfo& player = app.GameSession->getPlayerInfo();
    EXPECT_EQ(75, player.energy);
    EXPECT_EQ(2, sweepTickets());
    client.pass(6);
    client.tap(results.get("btn_again")); // as often as the two tickets that are left allow
    auto& again = client.awaitScreen<UISweepNum>();
    // One tap would be enough to get to two. The others have to be without effect, as there are no
    // more tickets.
    for (int i = 0; i < 3; ++i) client.tap(again.get("plus"));
    EXPECT_EQ("2", again.get<Label>("count_label").text());
}

TEST(Campaign, APetInNoMoodForMoreSweepsCanBeChanged)
{
    Client client(
        player().withLevel(12).withStage(10108).withEnergy(100).withItem(150001, 7).withLineUp(
            {1001}, 9001));
    // Sets the client's copy only. By the time the stage is open the pet has recovered, so its
    // mood has to be lowered once more for the rest of the test.
    app.pets().getPet(9001)->mood = 0; // as it was a night ago
    auto& stage = tapStage(client, client.open<UIStageSelect>(), 4);
    EXPECT_GT(app.pets().getPet(9001)->mood, Consts::petMinMood);
    app.GameSession->getPetInfo().getPet(9001)->mood = Consts::petMinMood;
    // The lack of mood is noticed both when more sweeps are chosen and when they are started.
    // Either way the notice leads to the troupe, and from there back to the stage with the picker
    // gone.
    for (const char* const button : {"plus", "btnStartSweep"}) {
        client.tap(stage.get("btn_clean"));
        client.tap(client.awaitScreen<UISweepNum>().get(button));
        client.tap(client.awaitScreen<UIStageDetailNotice>().get("btnNoEnergyExit"));
        client.tap(client.awaitScreen<UITroupe>().get("returnBtn"));
        client.pass(1);
        EXPECT_TRUE(stage.visible());
        EXPECT_FALSE(client.shown<UISweepNum>());
    }
}

TEST(Campaign, ALevelWonByASweepOpensTheNextStage)
{
    Client client(player().withLevel(10).withStage(10115).withEnergy(100).withItem(150001));
    auto& hero = *client.player().mutable_info()->mutable_maincard()->mutable_cardinfo();
    // One point of experience is missing for level 11, so a single sweep is enough to reach it.
    hero.set_exp(app.GameSession->getCurrentLevelMaxExp(define::Card::id(1, 1), 10) - 1);
    auto& map = client.open<UIStageSelect>();
    auto& stage = tapStage(client, map, 4);
    client.tap(stage.get("btn_clean"));
    client.tap(client.awaitScreen<UISweepNum>().get("btnStartSweep"));
    client.tap(client.awaitScreen<UISweepResult>().get("btn_back"));
    client.tap(stage.get("exit"));
    client.pass(1);
    EXPECT_EQ(11, app.GameSession->getPlayerInfo().level);
    // Uses the map that was open all the time: it has to unlock the stage without being opened
    // anew.
    tapStage(client, map, 16);
}

TEST(Campaign, ALevelWonInTheCityOpensTheNextStages)
{
    Client client(player().withLevel(12).withStage(10118));
    client.player().mutable_info()->set_level(13);
    // The level was raised on the server alone. The client learns of it through this request, and
    // only then can the map open the stage.
    PublicApi::Send_Player_Info_Player();
    client.pass(1);
    ASSERT_EQ(13, app.GameSession->getPlayerInfo().level);
    tapStage(client, client.open<UIStageSelect>(), 19);
}

TEST(Campaign, WhoLacksStarsKeepsHisClosedCity)
{
    Client client(player().withLevel(30).withStage(10101));
    // The page chooses the row of the map to open, here the cities of hell.
    auto& map = client.open<UIStageSelect>({.page = "hell"});
    client.tap(map.getCurrentPage().button(1));
    client.tap(client.awaitScreen<UIStageUnlock>().get("btnAddEnergy"));
    client.pass(1);
    EXPECT_FALSE(client.toast().empty());
    EXPECT_FALSE(client.shown<UIStageUnlock>());
    EXPECT_EQ("3", map.get<Label>("gotstarlabel").text());
    // The refusal leaves no trace: no city is entered on the server, and the three stars of the
    // only stage won are still there.
    EXPECT_EQ(0, client.player().hell().cities_size());
}

TEST(Campaign, ANewPlayerIsKeptOnTheFirstChapterAndShownAround)
{
    Client client(player().withLevel(30));
    auto& map = client.open<UIStageSelect>();
    map.swallowPageView(true);
    map.swallowPageView(true);
    for (const int kind : {1, 2, 3}) {
        doNewHandStageGuide(map, kind);
        // Each guide has to be visible after two seconds and gone after four, before the next one
        // begins.
        client.pass(2);
        const auto& first = *map.getCurrentPage().button(0).parent();
        EXPECT_TRUE(first.childByTag(1));
        client.pass(2);
        EXPECT_FALSE(first.childByTag(1));
    }
    // Locking the pages against swipes doesn't keep the program itself from going to another
    // chapter.
    map.loadData(5, Consts::ChapterType::NORMAL);
    client.pass(1);
    EXPECT_EQ(5, map.getCurrentPage().chapter().chapter_id);
}

TEST(Campaign, ANightIsStoodWithDiamondsRankedPaidAndBoughtAnew)
{
    Client client(player().withLevel(30).withDiamonds(30));
    // The night's place is on the row above the normal chapters, behind the sixth button.
    const auto enter = [&client](UIStageSelect& map) -> UIMoonPlace& {
        client.tap(map.get("Btn_up"));
        client.pass(4);
        client.tap(map.getCurrentPage().button(5));
        return client.awaitScreen<UIMoonPlace>();
    };
    client.tap(enter(client.open<UIStageSelect>()).get("btn_start"));
    {
        Fight fight(client);
        // The hero is struck down only once the fight has really begun.
        client.passUntil([&] { return fight.scene().getFightState(); });
        fight.hero().setDamage(fight.hero().getCurrentHP(), false);
        fight.hero().handleEvent(Events::Dead({}));
        client.pass(2);
        client.tap("img_head_di");
        client.pass(0.5);
        client.tap("confirmBtn");
        // The revival takes effect when the server has answered, so the test waits for the hero
        // and not for a fixed time.
        client.passUntil([&] { return !fight.hero().isDead(); });
        fight.play();
    }
    client.pass(1);
    if (client.scene().find("label_bo_num")) client.tap("btn_back"); // how many waves it was
    client.passUntilScene("MainScene");

    auto& rival = *player().join(client.server(), "rival").mutable_moon();
    // The ranking is one for the week, so the rival has to be in the same week as the player to
    // get ahead of him.
    rival.set_week(client.player().moon().week());
    rival.set_week_waves(999);
    auto& lobby = enter(client.awaitScreen<UIStageSelect>()); // back on the map
    const std::string waves = std::to_string(client.player().moon().waves());
    EXPECT_EQ(waves, lobby.get<Label>("num_1").text());
    // The rival's 999 waves push the player to second place now, while the best place he ever had
    // remains the first.
    EXPECT_EQ("2", lobby.get<Label>("num_3").text());
    EXPECT_EQ("1", lobby.get<Label>("num_4").text()) << "before somebody else stood longer";
    EXPECT_EQ("最高波数：" + waves + "波",
              lobby.get<ListView>("ScrollView_rand").item(1).get<Label>("waves").text());
    const int coins = app.GameSession->getPlayerInfo().coin;
    client.tap(lobby.get("btn_getR"));
    client.pass(3);
    EXPECT_LT(coins, app.GameSession->getPlayerInfo().coin);
    // The reward is paid by the server, and the client has to end up with the same sum.
    EXPECT_EQ(client.player().info().coin(), app.GameSession->getPlayerInfo().coin);

    EXPECT_EQ("挑战次数：0/1", lobby.get<Label>("label_times").text());
    client.tap(lobby.get("btn_start"));
    client.pass(1);
    client.tap("confirmBtn");
    client.pass(1);
    EXPECT_EQ("挑战次数：1/1", lobby.get<Label>("label_times").text());
    // Of the 30 diamonds the revival took 5 and the additional try 20, which leaves 5.
    EXPECT_EQ(5, app.GameSession->getPlayerInfo().cash);
    EXPECT_EQ(5, client.player().info().cash());
}

TEST(Campaign, ANightIsNotLostWithTheAnswerToARevival)
{
    Client client(player().withLevel(40).withStar(6).withClothes(40).withDiamonds(30));
    app.PveManager->startFight(Consts::moon_section_id);
    {
        Fight fight(client);
        // At least one wave has to be cleared, or there would be no result whose loss could be
        // noticed.
        client.passUntil([&] { return fight.scene().getStage().clearedWaves() > 0; });
        fight.hero().setDamage(fight.hero().getCurrentHP(), false);
        fight.hero().handleEvent(Events::Dead({}));
        client.pass(2);
        // Stands between client and server from here on. The request for the revival reaches the
        // server and is carried out, but its first answer is replaced by a broken connection;
        // later requests pass unharmed.
        client.device().Native = std::make_unique<engine::LocalSender>(
            [&, lost = false](const std::string& path, const std::string& request) mutable {
                server::Answer answer = client.server().handle(path, request);
                const bool loses = path == api::HeavenEndlessRevive.path && !lost;
                lost = lost || loses;
                return engine::LocalSender::Reply{loses ? engine::Native::noConnection : 200,
                                                  std::move(answer.body)};
            });
        client.tap("img_head_di");
        client.pass(0.5);
        client.tap("confirmBtn");
    }
    client.passUntilScene("MenuLogin");
    // The server has taken the 5 diamonds although the client never heard of it. The waves are
    // still missing, as the fight hasn't been reported yet.
    EXPECT_EQ(client.player().info().cash(), 25);
    EXPECT_EQ(client.player().moon().waves(), 0);
    // Starts again from the first scene, as if the game were opened anew. On the way back into the
    // city the result that was kept reaches the server.
    client.loop().scenes.replace(createFirstScene());
    client.returnToCity();
    EXPECT_GT(client.player().moon().waves(), 0);
}

TEST(Campaign, ANewWeekHasANewRankingAndForgottenRewardsComeByMail)
{
    Client client(player().withLevel(30));
    auto& moon = *client.player().mutable_moon();
    moon.set_week(server::startOfWeek(client.server().now()));
    moon.set_waves(20);
    moon.set_week_waves(20);
    moon.set_best_waves(20);
    // Returns the place in the ranking, or -1 if no answer came. The answer is written into a
    // local variable, so it has to arrive within the half second before the function returns.
    const auto rank = [&client] {
        int place = -1;
        PublicApi::Send_HeavenEndless(
            {engine::forever, [&place](const pb::HeavenEndlessResponse& reply) {
                 place = reply.heavenendlessitem().current_rank();
             }});
        client.pass(0.5);
        return place;
    };
    EXPECT_EQ(1, rank());
    const int mails = client.player().mails_size();
    client.clock().advance(7 * 24 * 60 * 60);
    // In the new week nobody has stood a night yet and the place is 0. The best result of all time
    // stays, and the reward that wasn't fetched is in the mail.
    EXPECT_EQ(0, rank());
    EXPECT_EQ(20, moon.best_waves());
    ASSERT_EQ(mails + 1, client.player().mails_size());
}

// A road of hell or an elite stage that was lost can be tried again on the same day.
TEST(Campaign, OnlyAVictoryUsesUpATry)
{
    Client client(player()
                      .withLevel(50)
                      .withStage(10319)
                      .withEnergy(100)
                      .withHero(1001, 5, 50)
                      .withLineUp({1001}));
    constexpr int elite = 20201, road = 1000101;
    // Loses the given section and goes back to the city by the button for another try. Roads of
    // hell need a troupe of their own and are started differently from stages.
    const auto lose = [&client](int section) {
        if (section == road)
            app.PveManager->startHellFight(section, {.pet_id = {}, .slave_type = {{1001, 1}}});
        else
            app.PveManager->startFight(section);
        Fight fight(client);
        // Stories at the beginning have to be tapped away, since the fight doesn't start before
        // they are over.
        while (!fight.scene().getFightState()) {
            client.pass(0.5);
            while (client.scene().find("nextBtn")) client.tap("nextBtn");
        }
        fight.hero().setDamage(fight.hero().getCurrentHP(), false);
        fight.hero().handleEvent(Events::Dead({}));
        client.awaitScreen<UIBattleResult>();
        client.pass(1);
        // The server has noted the section but no used try.
        EXPECT_EQ(0, client.player().sections().at(section).times()) << section;
        EXPECT_EQ("", loop().sound.music()) << "the march is over";
        client.tap("btn_again");
        client.passUntilScene("MainScene");
        EXPECT_EQ("", loop().sound.music()) << "the map's comes at once";
    };
    lose(elite);
    client.awaitScreen<UIStageDetail>();
    // The popup of the elite stage is open again after the defeat, which is what win() needs to
    // begin.
    win(client);
    EXPECT_EQ(1, client.player().sections().at(elite).times());
    client.tap("btn_back");
    client.passUntilScene("MainScene");
    lose(road);
    EXPECT_EQ("今日未挑战", client.awaitScreen<UIHellStage>().get<Label>("fightstate").text());
}

TEST(Campaign, WhoFellInHellRestsForAnHour)
{
    Client client(player().withLevel(30).withStage(10319).withEnergy(100).withLineUp({1001, 1002}));
    const auto enter = [&]() -> UIHellTroupe& {
        auto& map = client.open<UIStageSelect>({.page = "hell"});
        client.tap(map.getCurrentPage().button(0));
        client.tap(client.awaitScreen<UIHellStage>().get("btnfight"));
        return client.awaitScreen<UIHellTroupe>();
    };
    server::heroOf(client.player(), 1001)
        .set_hell_dead_time(static_cast<int>(client.clock().seconds()) - 3590);

    auto& troupe = enter();
    const auto& resting = troupe.get("rest");
    EXPECT_TRUE(resting.visible());
    client.pass(11);
    EXPECT_FALSE(resting.visible());
    client.tap(troupe.get("fightBtn"));
    client.passUntil([] { return dynamic_cast<BattleScene*>(loop().scenes.current()); });
}

// The next road is fought without him.
TEST(Campaign, WhoFallsInHellIsMissedOnTheNextRoad)
{
    Client client(player()
                      .withLevel(50)
                      .withStage(10319)
                      .withEnergy(100)
                      .withHero(1002, 5, 50)
                      .withLineUp({1001, 1002}));
    // The target is a road, and the map opens the popup of its city at once.
    client.open<UIStageSelect>({.page = "hell", .target = 1000101});
    const auto chooseHeroes = [&client]() -> UIHellTroupe& {
        client.tap(client.awaitScreen<UIHellStage>().get("btnfight"));
        return client.awaitScreen<UIHellTroupe>();
    };
    client.tap(chooseHeroes().get("fightBtn"));
    {
        Fight fight(client);
        // Mercenaries may join after the hero, so the test waits until the first one is on the
        // field.
        client.passUntil([&] { return fight.scene().getServant(1); });
        RoleSprite& weak = *fight.scene().getServant(1);
        weak.setDamage(weak.getCurrentHP(), false);
        weak.handleEvent(Events::Dead({}));
        // Hero and second mercenary have to win without him: a lost road would not lead on to the
        // next.
        ASSERT_TRUE(fight.play().won);
    }
    client.awaitScreen<UIBattleResult>();
    client.pass(3);
    client.tap("btn_next");
    client.passUntilScene("MainScene");

    auto& troupe = chooseHeroes();
    EXPECT_EQ("当前位于：第1层第2路", client.get<Label>("presentStateLabel").text());
    client.pass(0.5);
    EXPECT_TRUE(troupe.get("member_2").visible());
    EXPECT_FALSE(troupe.get("member_1").visible());
    EXPECT_TRUE(troupe.get("rest").visible());
    // Tapping the one who rests must not bring him into the troupe.
    client.tap(troupe.get("portrait"));
    EXPECT_FALSE(troupe.get("member_1").visible());
}

TEST(Campaign, ARoadOfHellIsSweptOnceADay)
{
    // The third road is won already, so the second can be swept.
    Client client(
        player().withLevel(30).withEnergy(100).withStage(10319).withStage(1000103).withLineUp(
            {1001}));
    client.open<UIStageSelect>({.page = "hell", .target = 1000102});
    auto& city = client.awaitScreen<UIHellStage>();
    client.tap(city.get("btnsaodang"));
    auto& results = client.awaitScreen<UISweepResult>();
    client.tap(results.get("btn_again"));
    // The refusal comes as a message, and the results stay open so that they can be closed
    // afterwards.
    EXPECT_EQ("本关挑战次数已用完", client.toast());
    client.tap(results.get("btn_back"));
    EXPECT_EQ("今日已挑战", city.get<Label>("fightstate").text());
    EXPECT_EQ("2", city.get<Label>("fightcount").text());
}

TEST(Campaign, StarsOpenACityOfHell)
{
    Client client(player().withLevel(30).withStage(10319));
    auto& map = client.open<UIStageSelect>({.page = "hell"});
    EXPECT_EQ("30", map.get<Label>("gotstarlabel").text());
    client.tap(map.getCurrentPage().button(1));
    client.tap(client.awaitScreen<UIStageUnlock>().get("btnAddEnergy"));
    client.pass(1);
    // Opening the second city took 4 of the 30 stars.
    EXPECT_EQ("26", map.get<Label>("gotstarlabel").text());
    // The same button now leads into the city and no longer to the question whether to open it.
    client.tap(map.getCurrentPage().button(1));
    EXPECT_EQ("楼上弹珠城", client.awaitScreen<UIHellStage>().get<Label>("labelTitle").text());
}

TEST(Campaign, AQuestIntoHellPointsAtItsFurthestCity)
{
    Client client(player().withLevel(30).withStage(10319));
    auto& map = client.open<UIStageSelect>({.page = "guide", .target = 1000103});
    // A quest names only its target, and the kind of chapter is derived from it.
    EXPECT_EQ(Consts::ChapterType::HELL, map.type());
    EXPECT_EQ(0, map.getCurrentPage().furthest());
}

// Tries come anew every day, and a token is spent only when none is left.
TEST(Campaign, YesterdaysFightsInHellDontCountToday)
{
    Client client(player().withLevel(30).withStage(10319).withEnergy(100).withItem(30001));
    stayUpLate(client);
    // More fights than a day allows, so none is left until midnight.
    client.player().mutable_hell()->set_fights(100);
    const auto enter = [&client]() -> UIHellStage& {
        auto& map = client.open<UIStageSelect>({.page = "hell"});
        client.tap(map.getCurrentPage().button(0));
        return client.awaitScreen<UIHellStage>();
    };
    EXPECT_EQ("0", enter().get<Label>("fightcount").text());
    client.tap("Btnexit");
    client.tap("btn_back");
    client.pass(4);
    // Takes the clock past midnight while no city is open. The number of tries has to be fetched
    // anew on entering.
    client.clock().advance(60);
    auto& city = enter();
    EXPECT_NE("0", city.get<Label>("fightcount").text());
    client.tap(city.get("btnfight"));
    client.awaitScreen<UIHellTroupe>();
    EXPECT_TRUE(app.GameSession->getPlayerInfo().getItemList().contains(30001));
}

TEST(Campaign, WhoStaysOnAScreenPastMidnightHasTheNewDaysTries)
{
    constexpr int elite = 20201;
    Client client(player().withLevel(30).withStage(10319).withStage(elite).withItem(30001));
    stayUpLate(client);
    client.player().mutable_hell()->set_fights(100);
    (*client.player().mutable_sections())[elite].set_times(5);
    auto& map = client.open<UIStageSelect>({.target = elite});
    auto& stage = client.awaitScreen<UIStageDetail>();
    EXPECT_EQ("0/5", stage.get<Label>("txt_num").text());
    // Midnight passes with the popup open, and the number has to change without a tap.
    client.pass(80);
    EXPECT_EQ("5/5", stage.get<Label>("txt_num").text());
    client.tap(stage.get("exit"));
    client.tap(map.get("btn_back"));
    client.pass(4);

    // The same once more for hell, with the clock set back before another midnight.
    stayUpLate(client);
    client.player().mutable_hell()->set_fights(100);
    client.open<UIStageSelect>({.page = "hell", .target = 1000101});
    auto& city = client.awaitScreen<UIHellStage>();
    EXPECT_EQ("0", city.get<Label>("fightcount").text());
    client.pass(80);
    // The client may still remember a day without tries here. The fight has to begin without a
    // token all the same.
    client.tap(city.get("btnfight"));
    client.awaitScreen<UIHellTroupe>();
    EXPECT_TRUE(app.GameSession->getPlayerInfo().getItemList().contains(30001)) << "not spent";
}

TEST(Campaign, APetInNoMoodForHellCanBeLeftAtHome)
{
    Client client(
        player().withLevel(30).withEnergy(100).withStage(10319).withStage(1000103).withLineUp(
            {1001}, 9001));
    client.open<UIStageSelect>({.page = "hell", .target = 1000102});
    auto& city = client.awaitScreen<UIHellStage>();
    // Lowered in the client's copy after the city has opened, so nothing refreshes it before the
    // tap.
    app.GameSession->getPetInfo().getPet(9001)->mood = Consts::petMinMood;
    client.tap(city.get("btnsaodang"));
    client.tap(client.awaitScreen<UIStageDetailNotice>().get("btnNoEnergyExit"));
    client.awaitScreen<UITroupe>();
}

// The cities of hell come without an overlay, so the player may have swiped on.
TEST(Campaign, ALateAnswerTakesNobodyFromHisChapter)
{
    Client client(player().withLevel(30).withStage(10319));
    auto& map = client.open<UIStageSelect>({.page = "hell"});
    const int first = map.getCurrentPage().chapter().chapter_id;
    // A way of -1 swipes to the left and 1 to the right, over 400 in ten steps. The 0.6 seconds at
    // the end let the page settle.
    const auto swipe = [&client](float way) {
        client.loop().touches.began(0, {667, 300});
        for (int i = 1; i <= 10; ++i) {
            client.loop().touches.moved(0, {667 + way * 40 * static_cast<float>(i), 300});
            client.pass(0.02);
        }
        client.loop().touches.ended(0, {667 + way * 400, 300});
        client.pass(0.6);
    };
    // Answers now take two seconds, longer than a swipe. Those for the chapter he left arrive when
    // he is back on the first one.
    client.server().trouble.delay = 2;
    swipe(-1);
    EXPECT_NE(first, map.getCurrentPage().chapter().chapter_id);
    swipe(1);
    client.pass(5);
    EXPECT_EQ(first, map.getCurrentPage().chapter().chapter_id);
}

// The slider leads back to the side of the middle row that the player came from, and the map
// remembers where it was.
TEST(Campaign, TheMapOpensWhereItWasLeft)
{
    Client client(player().withLevel(30).withStage(10319));
    auto& map = client.open<UIStageSelect>({.page = "elite"});
    // Down to the row below and up again, which has to end on the elite side and not on the normal
    // one.
    for (const char* const button : {"Btn_down", "Btn_up"}) {
        client.tap(map.get(button));
        client.pass(4);
    }
    EXPECT_EQ(Consts::ChapterType::ELITE, map.type());
    client.tap(map.get("btn_back"));
    client.pass(4);
    // Opened without naming a page, so the kind of chapter can only come from what was remembered.
    EXPECT_EQ(Consts::ChapterType::ELITE, client.open<UIStageSelect>().type());
}

TEST(Campaign, ACityThatIsTooHighTellsWhatItTakesUntilThePlayerGoesOn)
{
    Client client(player().withLevel(20).withStage(10319));
    auto& map = client.open<UIStageSelect>({.page = "hell"});
    // The hint is a child of the map with the tag 1 and is gone once it is closed, so it has to be
    // looked up anew each time.
    const auto told = [&map] { return map.childByTag(1) != nullptr; };
    client.tap(map.getCurrentPage().button(4));
    EXPECT_TRUE(told());
    client.tap(*map.childByTag(1));
    EXPECT_FALSE(told());
    client.tap(map.getCurrentPage().button(4));
    // Leaving the row takes the hint away as well, without a tap on it.
    client.tap(map.get("Btn_up"));
    client.pass(4);
    EXPECT_FALSE(told());
}

} // namespace
