/*
 * Checks the arena at three depths: its records alone, the requests of a client to the server that
 * runs beside it, and the screens as a player taps through them. A test sets the stage by editing
 * client.player(), the record on the server, and then has the client ask. Replies need
 * client.pass() to let time go by, after which they stand in the records of app.GameSession. Tests
 * hold those by reference, so they see later replies too. Screen tests mostly enter through
 * enterArena(), and several fight through fightTo() and compare labels with the server's record.
 */
#include "Arena.pb.h"
#include "engine/Label.hpp"
#include "engine/PageView.hpp"
#include "engine/ScrollView.hpp"
#include "engine/TableView.hpp"
#include "game/arena/ArenaRequests.hpp"
#include "game/arena/UIArenaRanklists.hpp"
#include "game/arena/UIArenaScoreShop.hpp"
#include "game/arena/UIArenaSelection.hpp"
#include "game/arena/arenaBattleStart.hpp"
#include "game/arena/arenaPlayer.hpp"
#include "game/arena/arenaRanklists.hpp"
#include "game/arena/scoreItem.hpp"
#include "game/heroes/UITroupe.hpp"
#include "game/pieces/LineUpGroup.hpp"
#include "game/pieces/NumberText.hpp"
#include "game/player/FormationData.hpp"
#include "game/player/PlayerInfo.hpp"
#include "game/role/Formula.hpp"
#include "rehearsal/Balance.hpp"
#include "rehearsal/Client.hpp"
#include "rehearsal/Fight.hpp"
#include "rules/Api.hpp"
#include "server/Time.hpp"
#include "tests/Services.hpp"
#include "tests/StayUpLate.hpp"

#include <gmock/gmock.h>

#include <algorithm>
#include <functional>

using engine::forever;
using ::testing::_;
using ::testing::ElementsAre;
using ::testing::Pair;
using ArenaRecords = Services;

// Two of the five cards count: type 1 as the main card and 1003 with star 2 as a mercenary. Type
// 0, star 0 and the type 1999 drop out without an error. The mercenary's key 21003 carries the
// star in front of the card type, 2 and 1003.
TEST_F(ArenaRecords, WhoHasNoRoleTakesNoPart)
{
    pb::ArenaPlayerPB source;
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
    // The request carries the cards as they came, all five; the useless ones are sorted out when
    // the record is read.
    EXPECT_EQ(sent.join_cards_size(), 5);
    EXPECT_FALSE(sent.has_join_pet()) << "there is no pet 0";

    rival.join_cards = {*cards.main};
    // The call also fills mercenarysHP and has to build it anew each time. An entry left from the
    // first call would give health to somebody who is absent.
    EXPECT_EQ(rival.getArenaPlayerTotalHP().second, 0);
    EXPECT_TRUE(rival.mercenarysHP.empty()) << "they were left at home";
}

TEST_F(ArenaRecords, ARoleTakesMoreWithEachLevel)
{
    define::Card role;
    role.base_hp = 1000;
    role.multi_hp = 20;
    EXPECT_DOUBLE_EQ(Formula::getRoleBaseHP(role, 0), 1000);
    // Ten levels add 900 to the base, which is 45 times multi_hp, and 45 is the sum of 1 to 9. So
    // the step from level to level grows.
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
        // It stays -1 if no reply comes at all; 1 is a fight begun and 0 a refusal. The handler
        // writes into this local, so the reply has to arrive within the 1.5 seconds below.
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
    // A copy, because fight refers to the session's own record, which a later reply may change.
    const int timestamp = fight.timestamp;
    EXPECT_GT(fight.playSecond, 0);
    EXPECT_EQ(fight.players.size(), 2u);
    for (const FightCard& hero : opponent.join_cards) {
        const CardInfo* const known = fight.getSlaveCard(hero.card_type);
        ASSERT_TRUE(known);
        EXPECT_EQ(known->level, hero.level);
    }
    EXPECT_FALSE(fight.getSlaveCard(1)) << "the player's own hero";

    arenaPlayerPB stranger = opponent;
    stranger.player_id = 12345;
    EXPECT_EQ(begin(stranger), 0) << "whoever waits for a fight hears that there is none";
    EXPECT_EQ(fight.timestamp, timestamp);
}

TEST(Arena, FourAreOfferedAtEveryPlace)
{
    Client client(player().withLevel(20));
    const arenaPlayer& lobby = app.GameSession->getArenaPlayers();
    // At place 2 a single place lies above and at 1 none, so there the four have to be filled up
    // from below.
    for (const int rank : {0, 100, 12, 9, 5, 2, 1}) {
        client.player().mutable_arena()->set_rank(rank);
        PublicApi::sendPlayersInfo({});
        client.pass(0.5);
        EXPECT_EQ(lobby.players.size(), 4u) << "at place " << rank;
        for (const arenaPlayerPB& one : lobby.players) {
            EXPECT_NE(one.rank, rank);
            EXPECT_TRUE(one.join_pet) << "they have pets like anybody";
        }
        if (rank > 1) {
            // The last is the best of the four, since the list runs from the worst place to the
            // best. At place 12, for example, his rank has to be 11 or less.
            EXPECT_LT(lobby.players.back().rank, rank) << "there is a way up";
        }
    }
}

TEST(Arena, OthersSeeAPlayersPowerAsTheEditorTellsIt)
{
    // Stars, clothes, a second hero and a pet are all there, so that anything which the server or
    // the client left out of its sum would show as a difference.
    Client client(player()
                      .withLevel(30)
                      .withStar(3)
                      .withClothes(20)
                      .withHero(1003, 2, 28)
                      .withClothes(10, 1003)
                      .withPet(9002, 2)
                      .withLineUp({1001, 1003}, 9002));
    PublicApi::sendPlayersInfo({});
    client.pass(0.5);
    EXPECT_EQ(app.GameSession->getArenaPlayers().defensePower,
              lineUpPower(app.GameSession->getFormationData().getArenaFormation()));
}

TEST(Arena, TheBestAreThoseOfTheLastList)
{
    Client client(player().withLevel(20));
    const auto& best = app.GameSession->getArenaRanklists().players;
    // The second round shows that a new list replaces the old one; if it were appended, there
    // would be 40.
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

    // One and a half times the price pays for one purchase and not for two: at a price of 100 the
    // score is 150, and the 50 left are too few.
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
    EXPECT_EQ(app.GameSession->getPlayerInfo().itemNum(item.goods.id), before + item.num);
    EXPECT_EQ(client.player().items().at(item.goods.id), before + item.num);
}

// --- The screens

namespace {

// Tests count on these numbers: the 100 diamonds are the cash from which a reset is paid, and the
// two in the line-up are the mercenaries at the player's side in a fight.
SamplePlayer veteran()
{
    return player().withLevel(45).withStar(5).withClothes(40).withDiamonds(100).withLineUp(
        {1001, 1002});
}

// What a test sets on the server before this call is what the lobby shows at first. A change made
// afterwards leaves the offered opponents as they are, and the test of the challenger who comes
// too late relies on that.
UIArenaSelection& enterArena(Client& client)
{
    auto& lobby = client.open<UIArenaSelection>();
    client.pass(1);
    return lobby;
}

// Searches below the given node, so a label that several slots have in common, such as RankNum, is
// told apart by passing the slot.
std::string textOf(const Node& screen, const char* label)
{
    return screen.get<Label>(label).text();
}

// Challenges the first who is offered, and decides the fight by what is left of a side.
void fightTo(Client& client, bool victory, const std::function<void()>& meanwhile = {})
{
    client.tap("challengeBtn");
    client.pass(0.2);
    client.tap("confirmBtn");
    Fight fight(client);
    client.passUntil([&] { return fight.scene().getFightState(); });
    for (RoleSprite* const role : fight.scene().roles()) {
        const bool enemy = fight.scene().areEnemies(fight.hero(), *role);
        // For a victory the enemies are left with 1 point of health. For a defeat both values are
        // false for the player's own side, so that side is weakened instead.
        if (enemy == victory) role->setCurrentHP(1);
    }
    // The fight is still running here, so a test can change the server's players and see how the
    // result is settled against the new state.
    if (meanwhile) meanwhile();
    EXPECT_EQ(fight.play().won, victory);
    client.pass(2);
    client.tap("confirmBtn");
    client.passUntilScene("MainScene");
    client.awaitScreen<UIArenaSelection>();
    client.pass(1);
}

// Another player of the same server.
server::Player& addRival(Client& client, int rank)
{
    constexpr int id = 20001;
    server::Player& rival = client.server().players.edit(id);
    // The whole record is copied, so the id, nickname and place have to be set after it.
    // Everything else, such as score and mails, comes along.
    rival = client.player();
    rival.mutable_info()->set_player_id(id);
    rival.mutable_info()->set_nickname("老王");
    rival.mutable_arena()->set_rank(rank);
    return rival;
}

} // namespace

TEST(Arena, NobodyLosesHisPlaceToWhomHeHasNotFought)
{
    Client client(veteran());
    client.player().mutable_arena()->set_rank(50);
    enterArena(client);
    const server::Player* faster = nullptr;
    // The rival steps onto place 49 while the fight is on. He is not the one who was beaten, so
    // both keep their places, and the winner still gets his 5 points.
    fightTo(client, true, [&] { faster = &addRival(client, 49); });
    EXPECT_EQ(faster->arena().rank(), 49);
    EXPECT_EQ(client.player().arena().rank(), 50);
    EXPECT_EQ(client.player().arena().score(), 5) << "won is won";
}

// Whoever stays away for some days may lose his place before he comes for its reward.
TEST(Arena, MondaysRewardIsForThePlaceThatSomebodyHadAtNoon)
{
    Client client(veteran());
    client.player().mutable_arena()->set_rank(10);
    server::Player& away = addRival(client, 9);
    const auto now = client.server().now();
    // He was last seen a minute before Monday noon, so that noon's reward is still owed to him
    // when the fight moves him from 9 to 10. It has to be paid for place 9, before the places are
    // exchanged.
    away.set_seen(server::lastMondayNoon(now) - 60);
    // Mails copied from the player would spoil the count below.
    away.clear_mails();
    enterArena(client);
    fightTo(client, true);
    EXPECT_EQ(client.player().arena().rank(), 9);
    EXPECT_EQ(away.arena().rank(), 10);
    const auto& rules = client.server().rules;
    const auto& reward = rules.rankRewards.get(define::RankReward::arenaKey(9)).reward_list.at(0);
    ASSERT_EQ(away.mails_size(), 1);
    EXPECT_EQ(away.mails(0).reward_list(0).num(), reward.num);
    server::sendArenaReward(rules, away, now);
    EXPECT_EQ(away.mails_size(), 1) << "once a week";
}

TEST(Arena, AWonChallengeMovesThePlayerUp)
{
    Client client(veteran());
    client.player().mutable_arena()->set_rank(50);
    enterArena(client);
    fightTo(client, true);
    const auto& arena = client.player().arena();
    EXPECT_EQ(arena.rank(), 49);
    EXPECT_EQ(arena.score(), 5);
    const auto& lobby = client.awaitScreen<UIArenaSelection>();
    EXPECT_EQ(textOf(lobby, "myRanklist"), "49 ");
    EXPECT_EQ(textOf(lobby, "currentIntegration"), "5 ");
    EXPECT_EQ(textOf(lobby, "challengeCount"), "9/10");
    EXPECT_EQ(textOf(lobby.get("lowestRankHero"), "RankNum"), "48 ");

    client.tap("challengeBtn");
    EXPECT_EQ(client.toast(), "挑战冷却时间未结束");
    client.tap("resetBtn");
    client.pass(1);
    client.tap("button_reset");
    client.pass(1);
    EXPECT_EQ(client.player().info().cash(), 90);
    // An empty text means that client and server agree about the player, so the client has booked
    // the same 10 diamonds as the server.
    EXPECT_EQ(differenceOf(app.GameSession->getPlayerInfo(), client.server()), "");
    client.tap("challengeBtn");
    EXPECT_TRUE(lobby.get("clickPanel").visible()) << "rested, he may go on";
}

TEST(Arena, NobodyPaysForARestThatIsOver)
{
    Client client(veteran());
    client.player().mutable_arena()->set_ready(client.server().now() + 10);
    enterArena(client);
    // The question is opened while the rest still lasts and confirmed 12 seconds later, when the
    // time in ready has passed. By then the price must no longer be taken.
    client.tap("resetBtn");
    client.pass(12);
    client.tap("button_reset");
    client.pass(1);
    EXPECT_EQ(client.player().info().cash(), 100);
    client.tap("challengeBtn");
    EXPECT_TRUE(client.get("clickPanel").visible());
}

TEST(Arena, WhoStaysPastMidnightHasNewChallenges)
{
    Client client(player().withLevel(20));
    stayUpLate(client);
    client.player().mutable_arena()->set_fights(4);
    const auto& lobby = client.open<UIArenaSelection>();
    EXPECT_EQ(lobby.get<engine::Label>("challengeCount").text(), "6/10");
    // The screen stays open and nothing is tapped, so it has to bring the new count by itself.
    client.pass(80);
    EXPECT_EQ(lobby.get<engine::Label>("challengeCount").text(), "10/10");
}

TEST(Arena, BothSidesAreShownBeforeTheFightBegins)
{
    Client client(veteran());
    enterArena(client);
    client.tap("challengeBtn");
    client.pass(0.2);
    client.tap("confirmBtn");
    Fight fight(client);
    const auto& hud = fight.scene().hud();
    EXPECT_FALSE(fight.scene().getFightState());
    EXPECT_EQ(textOf(hud, "CountDownTime"), "03:00");
    // The rival stands first in players. The hud numbers his mercenaries from 11 and the player's
    // own from 01.
    const arenaPlayerPB& rival = app.GameSession->getArenaBattleStart().players.front();
    const auto mercenaries = rival.getMianRoleAndMercenaryRoles().mercenaries;
    EXPECT_EQ(textOf(hud.get("Mercenary11"), "HeroName"), mercenaries.begin()->second->card_name);
    EXPECT_TRUE(hud.get("Mercenary12").visible());
    EXPECT_FALSE(hud.get("Mercenary03").visible()) << "the player has two";
}

TEST(Arena, TheReportKnowsHeroesByWhatTheyAreWithoutTheirClothes)
{
    Client client(veteran());
    pb::ArenaEndFightRequest heard;
    client.server().on(api::ArenaEndFight,
                       [&](const pb::ArenaEndFightRequest& report, pb::ArenaEndFightResponse&) {
                           // Kept before the refusal, so the report can be examined although the
                           // server does not accept it.
                           heard = report;
                           server::refuse(4413);
                       });
    enterArena(client);
    client.tap("challengeBtn");
    client.pass(0.2);
    client.tap("confirmBtn");
    Fight fight(client);
    client.passUntil([&] { return fight.scene().getFightState(); });
    for (RoleSprite* const role : fight.scene().roles())
        if (fight.scene().areEnemies(fight.hero(), *role)) role->setCurrentHP(1);
    EXPECT_TRUE(fight.play().won);
    client.pass(1);
    ASSERT_EQ(heard.player_size(), 2);
    arenaPlayerPB me(heard.player(0));
    const auto [main, mercenaries] = me.getArenaPlayerTotalHP();
    EXPECT_EQ(heard.total_hp(), static_cast<int>(main + mercenaries));
    int sum = 0;
    for (const auto& card : heard.player(0).join_cards()) sum += card.total_hp();
    // Cards report whole numbers, so the fractions cut off may add up. The main card and two
    // mercenaries lose less than 1 each, which 3 leaves room for.
    EXPECT_NEAR(sum, heard.total_hp(), 3);
    EXPECT_EQ(heard.enemy_current_hp(), 0);
    EXPECT_GT(heard.enemy_total_hp(), 0);
}

TEST(Arena, ATokenBuysAnotherChallenge)
{
    Client client(player().withLevel(20).withDiamonds(500).withItem(30001, 1));
    client.player().mutable_arena()->set_fights(7);
    auto& lobby = enterArena(client);
    client.tap("addFightingNum");
    client.pass(1);
    EXPECT_EQ(textOf(lobby, "challengeCount"), "4/10");
    // The one token was used up by the first tap, so the same button now leads to buying another
    // and then using it. Seven fights leave 3 of 10, and the two tokens raise that to 4 and then
    // 5.
    for (const char* const button : {"addFightingNum", "buyBtn", "useBtn"}) {
        client.tap(button);
        client.pass(1);
    }
    EXPECT_EQ(textOf(lobby, "challengeCount"), "5/10");
    EXPECT_EQ(client.player().arena().bought(), 2);
    EXPECT_LT(client.player().info().cash(), 500);
    EXPECT_EQ(differenceOf(app.GameSession->getPlayerInfo(), client.server()), "");
}

TEST(Arena, WhereNobodyStandsNobodyIsChallenged)
{
    Client client(veteran());
    client.server().on(api::ArenaPlayerList,
                       [&](const pb::CommonRequest&, pb::ArenaPlayerListResponse& reply) {
                           reply.add_player_list()->set_rank(7);
                           reply.set_remain_times(1);
                       });
    const auto& lobby = enterArena(client);
    EXPECT_EQ(textOf(lobby.get("lowestRankHero"), "RankNum"), "7 ");
    const auto challenge = [&](const char* slot) {
        client.tap(lobby.get(slot).get("challengeBtn"));
        return lobby.get("clickPanel").visible();
    };
    EXPECT_TRUE(lobby.get("highestRankHero").visible());
    // The empty slot has to be tried first: once the panel is open for a real opponent, its being
    // visible would prove nothing.
    EXPECT_FALSE(challenge("highestRankHero"));
    EXPECT_TRUE(challenge("lowestRankHero"));
}

TEST(Arena, TheWayToTheScoreShopLeadsThroughTheLobby)
{
    Client client(veteran());
    // The page makes the lobby open the shop at once. The lobby stays beneath it, which gives
    // returnBtn a screen to go back to.
    client.open<UIArenaSelection>({.page = "store"});
    client.awaitScreen<UIArenaScoreShop>();
    client.pass(1);
    client.tap("returnBtn");
    client.pass(1);
    EXPECT_TRUE(client.awaitScreen<UIArenaSelection>().visible());
}

TEST(Arena, ALostChallengeLeavesThePlayerInHisPlace)
{
    Client client(veteran());
    client.player().mutable_arena()->set_rank(50);
    client.player().mutable_arena()->set_wins(4);
    enterArena(client);
    fightTo(client, false);
    EXPECT_EQ(client.player().arena().wins(), 0) << "he wins in a row no more";
    EXPECT_EQ(client.player().arena().rank(), 50);
    // Even a lost fight pays, 1 point against the 5 for a won one.
    EXPECT_EQ(client.player().arena().score(), 1);
    EXPECT_EQ(textOf(client.awaitScreen<UIArenaSelection>(), "myRanklist"), "50 ");
}

TEST(Arena, WhoeverComesTooLateIsOfferedSomebodyElse)
{
    Client client(veteran());
    client.player().mutable_arena()->set_rank(50);
    enterArena(client);
    // The lobby still offers opponents chosen for place 50. The server begins no fight with them
    // and counts no challenge, and the lobby then shows a new list that starts at 19.
    client.player().mutable_arena()->set_rank(20); // somebody gave way meanwhile
    client.tap("challengeBtn");
    client.pass(0.2);
    client.tap("confirmBtn");
    client.pass(3);
    EXPECT_EQ(client.player().arena().fights(), 0);
    const auto& lobby = client.awaitScreen<UIArenaSelection>();
    EXPECT_EQ(textOf(lobby.get("lowestRankHero"), "RankNum"), "19 ");
}

TEST(Arena, TheLineUpIsChangedOnTheWay)
{
    Client client(veteran());
    auto& lobby = enterArena(client);
    const std::string before = textOf(lobby, "currentStrength");
    client.tap("lineupBtn");
    client.awaitScreen<UITroupe>();
    client.pass(1);
    client.tap(client.shown<UITroupe>()->get<PageView>("PageView_9").item(1).get("place_1"));
    client.pass(0.5);
    client.tap("returnBtn");
    client.passUntil([&] { return lobby.visible(); });
    // The veteran's line-up holds two and the tap took one of them out. The server knows it by the
    // time the lobby is back.
    EXPECT_EQ(client.player().formation().arena().formation_size(), 1);
    EXPECT_NE(textOf(lobby, "currentStrength"), before);
    EXPECT_EQ(
        textOf(lobby, "currentStrength"),
        setStringFormat(lineUpPower(app.GameSession->getFormationData().getArenaFormation())));
}

TEST(Arena, ScoreBuysWhatItCosts)
{
    Client client(veteran());
    // Enough for the only piece of equipment there, and little more.
    int score = 5;
    // Adds the price of goods whose first reward is equipment. As the shop is found below to have
    // one such piece, the score is its price and 5 more, and 5 remain after the purchase.
    for (const auto& [id, goods] : client.server().rules.scoreRewards)
        if (goods.reward_list.front().type == Consts::RewardType::EQPT) score += goods.price;
    client.player().mutable_arena()->set_score(score);
    auto& lobby = enterArena(client);
    client.tap("awarding");
    auto& shop = client.awaitScreen<UIArenaScoreShop>();
    client.pass(1);
    auto& goods = shop.get<ScrollView>("ScrollView");
    const auto& pieces = app.GameSession->getScoreItem().equipments;
    ASSERT_EQ(pieces.size(), 1u);
    const int price = pieces.front().score_cost;
    // The equipment stands last in the list and has to be scrolled into view before its button can
    // be tapped.
    Node& piece = *goods.content().children().back();
    goods.setOffset(goods.offsetToShow(piece));
    client.tap(piece.get("buyBtn"));
    client.pass(1);
    EXPECT_EQ(client.player().arena().score(), score - price);
    EXPECT_EQ(client.player().equipment_size(), 1);
    EXPECT_EQ(differenceOf(app.GameSession->getPlayerInfo(), client.server()), "");
    EXPECT_EQ(textOf(shop, "ownCoins"), setStringFormat(score - price));
    client.tap(piece.get("buyBtn"));
    EXPECT_EQ(client.toast(), "积分不足");
    client.tap("returnBtn");
    client.passUntil([&] { return lobby.visible(); });
    EXPECT_EQ(textOf(lobby, "currentIntegration"), setStringFormat(score - price));
}

TEST(Arena, TheRankingShowsRewardsToTheFirstTenOnly)
{
    Client client(veteran());
    enterArena(client);
    client.tap("rankBtn");
    auto& ranking = client.awaitScreen<UIArenaRanklists>();
    client.pass(1);
    auto& table = ranking.get<TableView>("ranklayer");
    EXPECT_TRUE(table.cell(0)->get("reword1").visible());
    client.tap(table.cell(0)->get("lookkupLineup"));
    EXPECT_TRUE(ranking.get("showLineup").visible());
    EXPECT_TRUE(ranking.get("Pet").visible());
    // Offset 0 shows the end of the table: the first row leaves the view, and with it the line-up
    // opened from it, while the twentieth row gets its cell.
    table.setOffset({0, 0});
    EXPECT_FALSE(ranking.get("showLineup").visible()) << "its row has gone";
    ASSERT_TRUE(table.cell(19));
    EXPECT_FALSE(table.cell(19)->get("reword1").visible());
    EXPECT_EQ(textOf(*table.cell(19), "rankTextImage"), "20");
    client.tap("exitBtn");
    client.pass(1);
    EXPECT_FALSE(client.shown<UIArenaSelection>()) << "down to the city";
}
