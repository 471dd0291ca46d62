/*
 * Takes the world boss from the first request to the reward. The first test speaks to the server
 * through the game's requests alone and moves the server's time by hand. The others play in the
 * client: they meet the boss, fell him in a few blows through fellTheBoss, and look at the lobby
 * and the ranking before and after he has left. Requests are answered while the client passes
 * time, so a pass() stands between asking and checking.
 */
#include "WorldBoss.pb.h"
#include "engine/Button.hpp"
#include "engine/Files.hpp"
#include "engine/Label.hpp"
#include "game/App.hpp"
#include "game/player/PlayerInfo.hpp"
#include "game/role/RoleSprite.hpp"
#include "game/worldboss/WBRank.hpp"
#include "game/worldboss/WorldBoss.hpp"
#include "game/worldboss/WorldBossRequests.hpp"
#include "game/worldboss/WorldBossStage.hpp"
#include "rehearsal/Balance.hpp"
#include "rehearsal/Fight.hpp"
#include "rehearsal/LocalSender.hpp"
#include "rules/Api.hpp"
#include "rules/Limits.hpp"
#include "server/Secrets.hpp"

#include <fmt/format.h>
#include <gtest/gtest.h>

#include <algorithm>

using engine::forever;

TEST(WorldBoss, WhatAFightEarnsIsCounted)
{
    // The server reads this variable through a reference, so adding to it moves the server's time
    // at once, without touching the client's clock.
    std::int64_t now = 1'600'000'000;
    server::Server server{{.rules = server::readRules(engine::builtResources()),
                           .clock = [&now] { return now; },
                           .folder = {},
                           .passwordCost = 16}};
    Client client({.server = &server});
    client.enterCity();
    // Without this level the world boss wouldn't be open to a new player.
    client.player().mutable_info()->set_level(LevelToOpenSystem::world_boss);

    pb::WorldBossPB boss;
    const auto look = [&boss](const pb::WorldBossListResponse& reply) {
        boss = reply.boss_list(0);
    };
    PublicApi::getWorldBossInfo({forever, look});
    client.pass(0.5);
    // Leaps to the moment at which the boss can be fought.
    now += boss.open_countdown();

    FightCard hero;
    hero.card_type = app.GameSession->getMainRole().card_type;
    const std::vector<FightCard> cards{hero};
    pb::WorldBossStartFightResponse fight;
    PublicApi::WorldBossStart(cards, boss.id(), {forever, [&](const auto& it) { fight = it; }});
    client.pass(0.5);
    // An assertion that stops the test, because the report below is built from the rewards of this
    // answer.
    ASSERT_EQ(fight.response().result(), 1);

    const GameSession& session = *app.GameSession;
    // The server's time goes on by as many seconds as the report claims to have played, so that
    // the two agree.
    now += 9;
    PublicApi::WorldBossReport report;
    report.cards = cards;
    report.play_second = 9;
    report.exploit = 50;
    report.timestamp = fight.timestamp() + report.play_second;
    // The hash covers the values in this order, joined by "&". The 9 in the pattern is play_second
    // written out, so both have to be changed together.
    report.verify = server::sha1(fmt::format(
        "{}&{}&9&{}&{}&{}&{}&{}", fight.timestamp(), report.timestamp, session.getPlayerID(),
        *session._user_id, session.getTicket(), hero.card_type, fight.rewards(0).card_id()));
    PublicApi::WorldBossEnd(fight, report);
    client.pass(0.5);

    pb::ExploitRankListResponse ranking;
    PublicApi::getWorldBossRank(boss.id(), {forever, [&](const auto& it) { ranking = it; }});
    client.pass(0.5);
    EXPECT_EQ(ranking.exploit(), 50);
    // Two others stand in the ranking ahead of the player, who comes third with his 50.
    ASSERT_EQ(ranking.player_list_size(), 3);
    EXPECT_EQ(ranking.player_list(2).nickname(), session.getPlayerInfo().nickname);
}

namespace {

void fellTheBoss(Fight& fight)
{
    // The cast to a reference throws if the fight is on any other stage, so a wrong scene shows up
    // here.
    const int id = dynamic_cast<WorldBossStage&>(fight.scene().getStage()).realBoss();
    const auto isBoss = [id](RoleSprite* role) { return role->getRoleData().getRoleID() == id; };
    // The boss must already be among the roles; callers wait for the fight to have begun.
    RoleSprite& boss = **std::ranges::find_if(fight.scene().roles(), isBoss);
    // Leaves exactly one point: with 5000 left the blow takes 4999. The hero is named as the one
    // who struck it.
    boss.setDamageX(&fight.hero(), boss.getCurrentHP() - 1, false, false);
    const std::string left = fight.scene().hud().get<engine::Label>("Label_monster_life").text();
    EXPECT_TRUE(left.starts_with("1/")) << left << ", though he can hardly stand";
    boss.setDamage(1, false);
    // The death is announced by hand, and play() then lets the fight run to its end.
    boss.handleEvent(Events::Dead({}));
    fight.play();
}

void waitUntilHeLeaves(Client& client)
{
    // The time goes by in one leap instead of thirty minutes of frames. The second that follows
    // gives the game a chance to notice it.
    client.clock().advance(30 * 60);
    client.pass(1);
    client.passUntilScene("MainScene");
}

} // namespace

TEST(WorldBoss, WhoFellsHimIsRankedAndRewardedOnceHeHasGone)
{
    Client client(player().withLevel(40).withLineUp({1003, 1005}));
    meetWorldBoss(client);
    {
        // The block ends the Fight before the client goes on to the city.
        Fight fight(client);
        EXPECT_TRUE(fight.scene().getServant(1)) << "the line-up goes along";
        client.passUntil([&] { return fight.scene().getFightState(); });
        fight.pass(1);
        fellTheBoss(fight);
    }
    client.passUntilScene("MainScene");
    // Nothing is tapped here: the lobby has to come up by itself after a fight.
    auto& lobby = client.awaitScreen<WorldBoss>();
    EXPECT_EQ(client.player().boss().exploit(), 50);
    EXPECT_EQ(client.player().mails(0).title(), "呼噜谷的谢礼");

    client.tap(lobby.get("btn_rank"));
    auto& ranking = client.awaitScreen<WBRank>();
    EXPECT_EQ(ranking.get<engine::Label>("Myhonor").text(), "50");
    EXPECT_FALSE(ranking.get<engine::Button>("btn_getprice").enabled()) << "others may still pass";
    client.tap(ranking.get("btn_exit"));

    // The reward can be fetched once the boss has gone, so the ranking is closed, the time passed
    // and the ranking opened anew.
    waitUntilHeLeaves(client);
    client.tap(client.open<WorldBoss>().get("btn_rank"));
    auto& final = client.awaitScreen<WBRank>();
    ASSERT_TRUE(final.get<engine::Button>("btn_getprice").enabled());
    client.tap(final.get("btn_getprice"));
    client.pass(0.5);
    EXPECT_TRUE(client.player().boss().rewarded());
    EXPECT_TRUE(client.toast().starts_with("领取成功！恭喜亲，获得道具奖励以及0经验"))
        << client.toast();
    // An empty text means that the game and the server agree about the player after the reward was
    // added on both sides.
    EXPECT_EQ(differenceOf(app.GameSession->getPlayerInfo(), client.server()), "");
    // Once fetched, the reward isn't offered a second time.
    EXPECT_FALSE(final.get<engine::Button>("btn_getprice").enabled());
    client.tap(final.get("btn_back"));
    client.pass(0.5);
    EXPECT_TRUE(client.shown<WorldBoss>());
}

// The ranking is asked for every five seconds. On a bad line one of these is lost sooner or later.
TEST(WorldBoss, ALostRankingCostsNoFight)
{
    Client client(player().withLevel(40));
    meetWorldBoss(client);
    Fight fight(client);
    client.device().Native = std::make_unique<LocalSender>(
        [&client](const std::string& path, const std::string& request) -> LocalSender::Reply {
            // The ranking fails without reaching the server, while other requests are handled as
            // usual. The end of the fight can therefore still be reported.
            if (path == api::WorldBossRankList.path) return {.status = -1};
            server::Answer answer = client.server().handle(path, request);
            return {answer.status, std::move(answer.body)};
        });
    client.passUntil([&] { return fight.scene().getFightState(); });
    // Twelve seconds have room for two rankings at five seconds apart, so more than one has failed
    // by now.
    fight.pass(12);
    // A lost ranking must not have thrown the player out of the fight.
    ASSERT_EQ(client.scene().name(), "BattleScene");
    fellTheBoss(fight);
    client.passUntilScene("MainScene");
    EXPECT_GE(client.player().boss().exploit(), 50);
}

TEST(WorldBoss, TheLobbyNoticesThatHeHasGone)
{
    Client client(player().withLevel(40));
    waitForWorldBoss(client);
    // Together with waitUntilHeLeaves this rests on a stay of thirty minutes.
    client.clock().advance(29 * 60); // a minute is left
    client.pass(1);
    client.passUntilScene("MainScene");
    auto& lobby = client.open<WorldBoss>();
    ASSERT_TRUE(lobby.get("btn_challange_1").visible());
    // One second more than is left. The lobby stays open throughout, so it has to change by
    // itself.
    client.pass(61);
    EXPECT_FALSE(lobby.get("btn_challange_1").visible());
    EXPECT_TRUE(lobby.get("slot_1").get("start_time").visible());
}
