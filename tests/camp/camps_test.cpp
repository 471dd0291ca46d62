/*
 * Plays fights against other players' troupes, at the tower and between the camps, and checks both
 * the scene and the report sent afterwards. The server's answers to start and end are replaced, so
 * that a test decides on the opponents and the time limit and keeps the report it hears. storm()
 * plays a whole tower fight with a client of its own, while the camps' fixture keeps one client
 * and puts a new fight in place each time meet() is called.
 */
#include "tests/WithHud.hpp"
#include "game/App.hpp"
#include "game/battle/Report.hpp"
#include "game/battle/StartBattle.hpp"
#include "game/camp/CampStage.hpp"
#include "game/player/PlayerInfo.hpp"
#include "game/tower/TowerStage.hpp"
#include "rehearsal/Fight.hpp"
#include "rules/Api.hpp"

#include <gtest/gtest.h>

#include <set>

// Fights against other players that aren't fought in the arena, from the request to the report.
namespace {

// Builds a player whose hero and mercenaries all have one star and the same level. It is a
// template because tower and camps use different messages that share these setters.
template <class Record>
Record troupe(std::int64_t id, int level, std::vector<int> mercenaries)
{
    Record player;
    player.set_player_id(id);
    player.set_card_type(1);
    player.set_star(1);
    player.set_level(level);
    for (const int type : mercenaries) {
        pb::FightCardPB& card = *player.add_join_cards();
        card.set_card_type(type);
        card.set_star(1);
        card.set_level(level);
    }
    return player;
}

// The player's side of a fight. It takes the id from the session, so a client has to exist
// already, and its mercenary 1003 is the one that the expected signatures name.
template <class Record>
Record myself(int level)
{
    return troupe<Record>(app.GameSession->getPlayerID(), level, {1003});
}

// Mind the order: the scene's method takes the victim first. A blow from a defender on his own
// building goes through here as well and repairs it.
void strike(RoleSprite& attacker, RoleSprite& victim, int damage)
{
    attacker.getGameLayer().hitBuilding(victim, attacker, damage);
}

void kill(RoleSprite& role)
{
    role.setDamage(role.getCurrentHP(), false);
    role.handleEvent(Events::Dead({}));
}

// --- The tower's ladder

constexpr int started = 1000;

// Fights for the tower once and returns the report that the server heard. The level is that of the
// player and his hero, the other that of the opposing troupe; the seconds are the time limit.
pb::HeavenRushTowerEndFightRequest storm(int level, int opponents, int seconds)
{
    Client client(player().withLevel(level).withHero(1003, 1, level));
    client.server().on(api::HeavenRushTowerStartFight,
                       [&](const pb::HeavenRushTowerStartFightRequest&,
                           pb::HeavenRushTowerStartFightResponse& reply) {
                           reply.set_limit_time(seconds);
                           reply.set_timestamp(started);
                       });
    pb::HeavenRushTowerEndFightRequest heard;
    client.server().on(api::HeavenRushTowerEndFight,
                       [&](const pb::HeavenRushTowerEndFightRequest& report,
                           pb::HeavenRushTowerEndFightResponse& reply) {
                           heard = report;
                           *reply.mutable_player_info() = report.attacker();
                       });
    startBattle(
        [&] {
            using Player = pb::HeavenRushTowerPlayerPB;
            return std::make_unique<TowerStage>(myself<Player>(level),
                                                troupe<Player>(77, opponents, {1001, 1002}));
        },
        {});
    Fight fight(client);
    EXPECT_TRUE(fight.scene().takesTaps());
    const Outcome outcome = fight.play();
    client.passUntilScene("MainScene");
    EXPECT_EQ(app.GameSession->getNextSectionId(), HeavenRushTowerCommon::section_id);
    // A draw isn't a victory either, so it has to come with an outcome that isn't won.
    EXPECT_EQ(outcome.won, heard.battle_result() == heard.BATTLE_RESULT_TYPE_WIN);
    EXPECT_EQ(heard.defender().player_id(), 77);
    // The end is counted from the server's start and not from the device's clock: a fight of 5
    // seconds is reported with 1005.
    EXPECT_EQ(heard.timestamp(), started + heard.play_second());
    EXPECT_EQ(heard.verify(),
              signatureOf(started, heard.timestamp(), heard.play_second(), "1003&"));
    return heard;
}

// Nobody has to look on until a result is confirmed.
using Tower = WithHud<BattleHud>;

TEST_F(Tower, WhoseHeadquartersFallsHasLost)
{
    using Report = pb::HeavenRushTowerEndFightRequest;
    EXPECT_EQ(storm(40, 1, 240).battle_result(), Report::BATTLE_RESULT_TYPE_WIN);
    EXPECT_EQ(storm(1, 40, 240).battle_result(), Report::BATTLE_RESULT_TYPE_LOSE);
    // The same uneven match as the first, but 5 seconds are too short to bring down the
    // headquarters, which makes it a draw.
    const Report tooLate = storm(40, 1, 5);
    EXPECT_EQ(tooLate.battle_result(), Report::BATTLE_RESULT_TYPE_DRAW);
    EXPECT_EQ(tooLate.play_second(), 5);
}

// --- The camps

class Camps : public testing::Test
{
protected:
    // Two opponents, each with a mercenary of the same kind.
    BattleScene& meet(bool attacks, int seconds = 60)
    {
        // The handler is called long after meet() has returned, so it holds copies of the
        // arguments.
        client.server().on(api::HeavenGateStartFight, [=](const pb::HeavenGateStartFightRequest&,
                                                          pb::HeavenGateStartFightResponse& reply) {
            for (const int id : {71, 72})
                *reply.add_opponent_list_info() =
                    troupe<pb::HeavenGatePlayerPB>(id, id - 70, {1001});
            reply.set_is_attacker(attacks);
            reply.set_limit_time(seconds);
            reply.set_timestamp(started);
        });
        client.server().on(api::HeavenGateEndFight,
                           [this](const pb::HeavenGateEndFightRequest& report,
                                  pb::HeavenGateEndFightResponse& reply) {
                               heard = report;
                               *reply.mutable_player_info() = report.player_info();
                           });
        pb::HeavenGateFightPrepareResponse camp;
        *camp.mutable_player_info() = myself<pb::HeavenGatePlayerPB>(30);
        // The gate starts with 100 points missing, which leaves something to repair.
        camp.set_gate_current_blood(900);
        camp.set_gate_total_blood(1000);
        camp.set_tower_current_blood(2000);
        camp.set_tower_total_blood(2000);
        startBattle([&] { return std::make_unique<CampStage>(camp); }, {});
        // Replaces an earlier fight, so a test may meet several times. The client has to be back
        // in the city by then.
        fight.emplace(client);
        fight->pass(3);
        return fight->scene();
    }
    CampStage& stage() { return dynamic_cast<CampStage&>(fight->scene().getStage()); }
    // Living opponents on the field; buildings are monsters too and have to be left out.
    std::vector<RoleSprite*> opponents()
    {
        std::vector<RoleSprite*> all;
        for (RoleSprite* const role : fight->scene().roles())
            if (role->getRoleType() == Consts::RoleType::Monster && !role->isBuilding() &&
                !role->isDead())
                all.push_back(role);
        return all;
    }

    // Declared before the fight, which is built on it, and so destroyed after it.
    Client client{player().withLevel(30).withHero(1003, 1, 30)};
    std::optional<Fight> fight;
    pb::HeavenGateEndFightRequest heard;
};

TEST_F(Camps, WhatAttackersBreakDefendersRepair)
{
    for (const bool attacks : {true, false}) {
        BattleScene& scene = meet(attacks);
        RoleSprite& hero = *scene.getHero();
        ASSERT_EQ(opponents().size(), 1u);
        // The hero is always the player's. Whether he attacks or defends decides which of the two
        // blows harms the gate and which repairs it.
        RoleSprite& attacker = attacks ? hero : *opponents()[0];
        RoleSprite& defender = attacks ? *opponents()[0] : hero;
        EXPECT_LT(attacker.x(), defender.x());
        const Headquarters& gate = stage().gate();
        RoleSprite& building = *gate.sprite();
        // Read and not taken to be 900, as the battle has been going on for three seconds.
        const int hp = gate.hp();
        strike(attacker, building, 300);
        EXPECT_EQ(gate.hp(), hp - 300);
        EXPECT_TRUE(scene.areEnemies(defender, building));
        strike(defender, building, 5000);
        // A repair stops at the full 1000, however strong the blow.
        EXPECT_EQ(gate.hp(), 1000);
        EXPECT_FALSE(scene.areEnemies(defender, building)) << "it is whole";
        strike(attacker, building, 5000);
        EXPECT_EQ(gate.hp(), 0);
        EXPECT_FALSE(scene.areEnemies(attacker, building)) << "nothing is left of it";
        // Blows count in full, beyond what the gate had left or lacked: 300 and 5000 for an
        // attacker, 5000 of repair for a defender. The hero's own blows may add to it.
        EXPECT_GE(stage().damage(), attacks ? 5300 : 5000);
        scene.leave();
        client.passUntilScene("MainScene");
    }
}

TEST_F(Camps, NobodyWalksThroughTheGateWhileItHolds)
{
    BattleScene& scene = meet(true);
    constexpr engine::Vec2 before{1300, 300};
    constexpr engine::Vec2 behind{1400, 300};
    EXPECT_TRUE(stage().isOpen(before));
    EXPECT_FALSE(stage().isOpen(behind));
    strike(*scene.getHero(), *stage().gate().sprite(), 450);
    // At most 450 of the gate's 1000 points are left now, and that is enough to let people
    // through.
    EXPECT_TRUE(stage().isOpen(behind));
}

TEST_F(Camps, OpponentsComeOneAfterAnotherAndTheFirstComesBack)
{
    meet(true);
    std::vector<int> came; // by their hit points
    for (int times = 0; times < 6; ++times) {
        while (opponents().empty()) fight->pass(0.1);
        // Each opponent comes alone, and the next one only after he has fallen.
        ASSERT_EQ(opponents().size(), 1u);
        came.push_back(opponents()[0]->getBaseHP());
        kill(*opponents()[0]);
    }
    EXPECT_EQ(std::set(came.begin(), came.end()).size(), 4u) << "two heroes, each with a mercenary";
    // Four fighters make a round, so the fifth is the first again and the sixth the second.
    EXPECT_EQ(came[4], came[0]);
    EXPECT_EQ(came[5], came[1]);
}

TEST_F(Camps, WhoStandsUntilTimeIsUpHasWon)
{
    meet(true, 30);
    EXPECT_EQ(fight->play(), (Outcome{Consts::PVPBattleResult::WinTimeUp, true}));
    // Read while the battle scene is still there; the stage is gone once the city is back.
    const int towerHp = stage().tower().hp();
    client.passUntilScene("MainScene");
    EXPECT_TRUE(heard.battle_result());
    EXPECT_EQ(heard.play_second(), 30);
    EXPECT_GT(heard.player_info().damage(), 0);
    EXPECT_LT(heard.gate_current_hp(), 900);
    EXPECT_EQ(heard.tower_current_hp(), towerHp);
    EXPECT_EQ(heard.verify(), signatureOf(started, started + 30, 30, "1003&"));
    EXPECT_EQ(app.GameSession->getNextSectionId(), HeavenGateCommon::section_id);

    BattleScene& scene = meet(true);
    kill(*scene.getHero());
    fight->pass(0.1);
    EXPECT_FALSE(scene.outcome()) << "a mercenary still stands";
    // Only when the last of the troupe has fallen, hero and mercenary alike, is the fight lost.
    kill(*scene.getServant(1));
    EXPECT_FALSE(fight->play().won);
}

} // namespace
