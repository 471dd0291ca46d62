/*
 * Checks the arena's records and the requests that fill them, without any screen. The first two
 * tests work on data built by hand; the others start a client with its server, send a request
 * through PublicApi and read app.GameSession after client.pass() has let the reply come in. Where
 * the outcome of a single request matters, a handler passed along with it writes the answer into a
 * local variable.
 */
#include "Arena.pb.h"
#include "Services.hpp"
#include "game/arena/ArenaRequests.hpp"
#include "game/arena/arenaBattleStart.hpp"
#include "game/arena/arenaPlayer.hpp"
#include "game/arena/arenaRanklists.hpp"
#include "game/arena/scoreItem.hpp"
#include "game/player/PlayerInfo.hpp"
#include "game/role/Formula.hpp"
#include "rehearsal/Client.hpp"

#include <gmock/gmock.h>

#include <algorithm>

using engine::forever;
using ::testing::_;
using ::testing::ElementsAre;
using ::testing::Pair;
using ArenaRecords = Services;

TEST_F(ArenaRecords, WhoHasNoRoleTakesNoPart)
{
    pb::ArenaPlayerPB source;
    // Builds cards that the record has to sort out by itself. Type 0, star 0 and the type 1999
    // give no role, so the second 1003, which has no star, neither counts nor displaces the first
    // one.
    const auto join = [&source](int card_type, int star) {
        pb::FightCardPB& card = *source.add_join_cards();
        card.set_card_type(card_type);
        card.set_star(star);
        card.set_level(10);
    };
    join(1003, 2);
    join(1, 1);
    join(0, 1);
    join(1003, 0);
    join(1999, 1);
    source.mutable_join_pet()->set_pet_id(0);

    arenaPlayerPB rival(source);
    const auto cards = rival.getMianCardAndMercenaryCards();
    ASSERT_TRUE(cards.main);
    EXPECT_EQ(cards.main->card_type, 1);
    EXPECT_THAT(cards.mercenaries, ElementsAre(Pair(21003, _)));
    EXPECT_EQ(rival.getMianRoleAndMercenaryRoles().mercenaries.at(21003)->star, 2);
    const auto [main, mercenaries] = rival.getArenaPlayerTotalHP();
    EXPECT_GT(main, 0);
    EXPECT_GT(mercenaries, 0);
    EXPECT_THAT(rival.mercenarysHP, ElementsAre(Pair(21003, mercenaries)));

    pb::ArenaPlayerPB sent;
    PublicApi::setArenaBattleReqPlayer(sent, rival);
    EXPECT_EQ(sent.join_cards_size(), 5);
    EXPECT_FALSE(sent.has_join_pet()) << "there is no pet 0";

    // The map still holds 21003 from the earlier call, and the next call has to clear it.
    rival.join_cards = {*cards.main};
    EXPECT_EQ(rival.getArenaPlayerTotalHP().second, 0);
    EXPECT_TRUE(rival.mercenarysHP.empty()) << "they were left at home";
}

TEST_F(ArenaRecords, ARoleTakesMoreWithEachLevel)
{
    define::Card role;
    role.base_hp = 1000;
    role.multi_hp = 20;
    EXPECT_DOUBLE_EQ(Formula::getRoleBaseHP(role, 0), 1000);
    // The growth is more than level times multi_hp: ten times 20 would give 1200, while 1900
    // contains 45 times 20.
    EXPECT_DOUBLE_EQ(Formula::getRoleBaseHP(role, 10), 1900);
}

TEST(Arena, AFightIsAgainstTheOpponentsOwnHeroes)
{
    Client client(player().withLevel(20).withPet(9001));
    const GameSession& session = *app.GameSession;
    const arenaPlayer& lobby = session.getArenaPlayers();
    PublicApi::sendPlayersInfo({});
    client.pass(0.5);
    ASSERT_EQ(lobby.players.size(), 4u);
    EXPECT_TRUE(std::ranges::is_sorted(lobby.players, std::ranges::greater(), &arenaPlayerPB::rank))
        << "the best comes last";
    EXPECT_EQ(lobby.currentPlayer.nickname, session.getPlayerInfo().nickname);

    const auto begin = [&](const arenaPlayerPB& opponent) {
        // Stays -1 if no reply is heard, which keeps silence apart from a refusal with 0.
        int result = -1;
        const auto hear = [&result](const pb::ArenaStartFightResponse& reply) {
            result = reply.response().result();
        };
        PublicApi::sendArenaBattleStart(opponent, lobby.currentPlayer, {forever, hear});
        client.pass(1.5);
        return result;
    };
    const arenaPlayerPB& opponent = lobby.players.front();
    EXPECT_EQ(begin(opponent), 1);
    const arenaBattleStart& fight = session.getArenaBattleStart();
    // Copied before the second attempt, so that a record overwritten by the refused fight would be
    // noticed.
    const int timestamp = fight.timestamp;
    EXPECT_GT(fight.playSecond, 0);
    EXPECT_EQ(fight.players.size(), 2u);
    for (const FightCard& hero : opponent.join_cards) {
        const CardInfo* const known = fight.getSlaveCard(hero.card_type);
        // A hero whom the fight does not know comes back as null, and the assertion ends the test
        // before the level is read.
        ASSERT_TRUE(known);
        EXPECT_EQ(known->level, hero.level);
    }
    EXPECT_FALSE(fight.getSlaveCard(1)) << "the player's own hero";

    arenaPlayerPB stranger = opponent;
    stranger.player_id = 12345;
    EXPECT_EQ(begin(stranger), 0) << "whoever waits for a fight hears that there is none";
    EXPECT_EQ(fight.timestamp, timestamp);
}

TEST(Arena, TheBestAreThoseOfTheLastList)
{
    Client client(player().withLevel(20));
    const auto& best = app.GameSession->getArenaRanklists().players;
    // Asked twice, since after one reply a list that is replaced looks the same as one that is
    // appended to.
    for (int times = 0; times < 2; ++times) {
        PublicApi::sendRanklistPlayersInfo({});
        client.pass(0.5);
        ASSERT_EQ(best.size(), 20u);
        EXPECT_EQ(best.front().rank, 20);
        EXPECT_EQ(best.back().rank, 1);
    }
}

TEST(Arena, GoodsAreBoughtAsLongAsTheScoreLasts)
{
    Client client(player().withLevel(20));
    PublicApi::senderTOGetScoreLists({});
    client.pass(0.5);
    const scoreItem& shop = app.GameSession->getScoreItem();
    ASSERT_FALSE(shop.items.empty());
    const ScoreGoods& item = shop.items.front();
    EXPECT_FALSE(item.goods.name.empty());

    // Enough for one purchase: a price of 40 gives a score of 60, and the 20 left do not pay for a
    // second.
    client.player().mutable_arena()->set_score(item.score_cost * 3 / 2);
    int spent = 0;
    const auto hear = [&spent](const pb::ScoreRedeemResponse& reply) {
        spent += reply.score_cost();
    };
    const int before = app.GameSession->getPlayerInfo().itemNum(item.goods.id);
    for (int times = 0; times < 2; ++times) {
        PublicApi::senderToBuyScoreGoods(item, 1, {forever, hear});
        client.pass(0.5);
    }
    EXPECT_EQ(spent, item.score_cost);
    // The count rises by item.num and not by 1, since one purchase may hand out several pieces.
    EXPECT_EQ(app.GameSession->getPlayerInfo().itemNum(item.goods.id), before + item.num);
    EXPECT_EQ(client.player().items().at(item.goods.id), before + item.num);
}
