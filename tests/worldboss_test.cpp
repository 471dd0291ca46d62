/*
 * Plays one world boss fight through the game's requests, without showing it, and checks that the
 * server counts what was earned. The order matters: the list gives the boss and his opening time,
 * the start gives the timestamp and rewards that the report is built from, and the ranking is
 * asked for last. The server's time is a variable that the test moves between these steps.
 */
#include "WorldBoss.pb.h"
#include "engine/Files.hpp"
#include "game/App.hpp"
#include "game/player/PlayerInfo.hpp"
#include "game/worldboss/WorldBossRequests.hpp"
#include "rehearsal/Client.hpp"
#include "server/Secrets.hpp"

#include <fmt/format.h>
#include <gtest/gtest.h>

using engine::forever;

TEST(WorldBoss, WhatAFightEarnsIsCounted)
{
    std::int64_t now = 1'600'000'000;
    server::Server server{{.rules = server::readRules(engine::builtResources()),
                           .clock = [&now] { return now; },
                           .folder = {},
                           .passwordCost = 16}};
    Client client({.server = &server});
    client.enterCity();

    pb::WorldBossPB boss;
    const auto look = [&boss](const pb::WorldBossListResponse& reply) {
        boss = reply.boss_list(0);
    };
    PublicApi::getWorldBossInfo({forever, look});
    client.pass(0.5);
    // Moves the server to the opening of the boss; before that there is no fight to start.
    now += boss.open_countdown();

    FightCard hero;
    hero.card_type = app.GameSession->getMainRole().card_type;
    const std::vector<FightCard> cards{hero};
    pb::WorldBossStartFightResponse fight;
    PublicApi::WorldBossStart(cards, boss.id(), {forever, [&](const auto& it) { fight = it; }});
    client.pass(0.5);
    ASSERT_EQ(fight.response().result(), 1);

    const GameSession& session = *app.GameSession;
    // Matches play_second, so the server has seen as much time go by as the report claims.
    now += 9;
    PublicApi::WorldBossReport report;
    report.cards = cards;
    report.play_second = 9;
    report.exploit = 50;
    report.timestamp = fight.timestamp() + report.play_second;
    // The 9 in the pattern stands for play_second and must change with it.
    report.verify = server::sha1(fmt::format(
        "{}&{}&9&{}&{}&{}&{}&{}", fight.timestamp(), report.timestamp, session.getPlayerID(),
        *session._user_id, session.getTicket(), hero.card_type, fight.rewards(0).card_id()));
    PublicApi::WorldBossEnd(fight, report);
    client.pass(0.5);

    pb::ExploitRankListResponse ranking;
    PublicApi::getWorldBossRank(boss.id(), {forever, [&](const auto& it) { ranking = it; }});
    client.pass(0.5);
    EXPECT_EQ(ranking.exploit(), 50);
    // The player is alone in this ranking, so he is its first entry.
    ASSERT_EQ(ranking.player_list_size(), 1);
    EXPECT_EQ(ranking.player_list(0).nickname(), session.getPlayerInfo().nickname);
}
