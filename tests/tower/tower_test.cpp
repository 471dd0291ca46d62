/*
 * Plays the tower's ladder through a simulated client by tapping its buttons, and compares what
 * the labels say with the server's own player and with the records the client keeps. A round goes
 * from the main screen through seekOpponent() and fight() to confirm(), which ends on the main
 * screen again, so the helpers have to be called in that order. Tests that need a special
 * situation write it straight into the server's tower and open the main screen afterwards, so that
 * the client hears of it.
 */
#include "HeavenRushTower.pb.h"
#include "engine/Button.hpp"
#include "engine/Label.hpp"
#include "game/App.hpp"
#include "game/player/PlayerInfo.hpp"
#include "game/scenes/LoginScene.hpp"
#include "game/tower/HeavenRushTower.hpp"
#include "game/tower/HeavenRushTowerBattleResult.hpp"
#include "game/tower/HeavenRushTowerHonorShop.hpp"
#include "game/tower/HeavenRushTowerMain.hpp"
#include "game/tower/HeavenRushTowerMatch.hpp"
#include "game/tower/HeavenRushTowerQuickPurchase.hpp"
#include "rehearsal/Driver.hpp"
#include "rehearsal/LocalSender.hpp"
#include "rules/Api.hpp"
#include "rules/Tower.hpp"
#include "server/Contest.hpp"
#include "tests/StayUpLate.hpp"

#include <fmt/format.h>
#include <gtest/gtest.h>

#include <map>
#include <set>

// The tower's ladder as it is played: by taps, and against the server.
namespace {

using Result = pb::HeavenRushTowerEndFightRequest;

class TowerLadder : public testing::Test
{
protected:
    // The server's side of the player, by reference: tests read results from it and also set up
    // fights and honour with it, without any request.
    server::Tower& tower() { return *client.player().mutable_tower(); }
    // Read from the client's records and not from the server, so it tells what has reached the
    // player.
    int score() const { return towerRecords().player_info.score(); }
    static std::string text(const Node& node, const char* label)
    {
        return node.get<Label>(label).text();
    }
    // A set, so the order of the offers doesn't matter when two are compared. A foe offered twice
    // would count once and leave fewer ids than tower::opponents.
    std::set<std::int64_t> offered()
    {
        std::set<std::int64_t> ids;
        for (const auto& foe : tower().offers()) ids.insert(foe.player_id());
        return ids;
    }

    // Needs the main screen and a challenge that is left. Once the day's challenges are used up,
    // the same button leads to the purchase screen instead.
    HeavenRushTowerMatch& seekOpponent()
    {
        client.tap("Button_start_fight");
        return client.awaitScreen<HeavenRushTowerMatch>();
    }

    // Fights the first of the three, as far as this result. Returns what the screen says then.
    HeavenRushTowerBattleResult& fight(Result::BattleResultType result)
    {
        auto& match = *client.shown<HeavenRushTowerMatch>();
        client.tap(match.get("Image_defender_1_background"));
        client.tap(match.get("Button_start_fight"));
        Fight fight(client);
        client.passUntil([&] { return fight.scene().getStage().hasBegun(); });
        // For a draw everybody who isn't a building falls, and neither entry is struck. The damage
        // is exactly the life that is left, and the Dead event is sent by hand after it.
        if (result == Result::BATTLE_RESULT_TYPE_DRAW) {
            for (RoleSprite* const role : fight.scene().roles())
                if (!role->isBuilding()) {
                    role->setDamage(role->getCurrentHP(), false);
                    role->handleEvent(Events::Dead({}));
                }
        } else {
            // The building that is struck decides the result: the monsters' entry for a win, the
            // hero's own for a loss. The hero deals the blows in both cases.
            RoleSprite& building = result == Result::BATTLE_RESULT_TYPE_WIN
                                       ? *fight.scene().getMonsterEntry()
                                       : *fight.scene().getHeroEntry();
            for (int blow = 0; blow < 200; ++blow)
                fight.scene().getStage().hitBuilding(building, fight.hero(), 1);
        }
        fight.play();
        return client.awaitScreen<HeavenRushTowerBattleResult>();
    }
    // The way out of a fight leads back to the tower.
    HeavenRushTowerMain& confirm()
    {
        client.tap("Button_confirm");
        client.passUntilScene("MainScene");
        return client.awaitScreen<HeavenRushTowerMain>();
    }

    // Each test gets a new fixture and so starts with these 100 diamonds, from which the prices
    // below are subtracted.
    Client client{fairPlayer(30).withDiamonds(100)};
};

TEST_F(TowerLadder, FightsBringWhatWasSaidBefore)
{
    client.open<HeavenRushTowerMain>();
    const auto play = [&](Result::BattleResultType result, const char* words) {
        auto& match = seekOpponent();
        // A copy, because the offers can change during the round while the foe's numbers are still
        // needed after the fight.
        const server::TowerFoe foe = tower().offers(0);
        const int score = this->score(), honour = tower().honour();
        client.tap(match.get("Image_defender_1_background"));
        EXPECT_EQ(text(match.get("Panel_win_score"), "Label_num"), fmt::format("+{}", foe.win()));
        EXPECT_EQ(text(match.get("Panel_lose_score"), "Label_num"), fmt::format("-{}", foe.loss()));

        const auto& panel = fight(result);
        const bool won = result == Result::BATTLE_RESULT_TYPE_WIN;
        const bool lost = result == Result::BATTLE_RESULT_TYPE_LOSE;
        // A foe worth 12 for a win and 8 for a loss gives "+12", "-8" or, after a draw, "+0".
        // Honour comes from a win alone.
        const std::string worth = won    ? fmt::format("+{}", foe.win())
                                  : lost ? fmt::format("-{}", foe.loss())
                                         : "+0";
        EXPECT_EQ(text(panel, "Label_score_num"), worth);
        EXPECT_EQ(text(panel, "Label_honor_num"), std::to_string(won ? foe.honour() : 0));

        const auto& main = confirm();
        // The label names the full loss, but the score stops at zero: from 5 points a loss of 8
        // leaves max(0, -3) = 0.
        EXPECT_EQ(this->score(), std::max(0, score + (won ? foe.win() : lost ? -foe.loss() : 0)));
        EXPECT_EQ(tower().honour(), honour + (won ? foe.honour() : 0));
        // Six bytes are the first two characters, as each of these takes three bytes in UTF-8.
        // What follows them isn't compared.
        EXPECT_EQ(text(main, "Label_scroe").substr(0, 6), words);
    };
    play(Result::BATTLE_RESULT_TYPE_LOSE, "失败");
    EXPECT_EQ(score(), 0) << "nobody has less than nothing";
    // Taken after the loss, so the comparison below covers both the search that opens the next
    // round and the win that ends it.
    const auto who = offered();
    play(Result::BATTLE_RESULT_TYPE_WIN, "胜利");
    EXPECT_EQ(offered(), who) << "who has beaten the player stays";
    play(Result::BATTLE_RESULT_TYPE_DRAW, "平局");
    // This round began with another search, now after a win, so at least one of the foes has to be
    // a different one.
    EXPECT_NE(offered(), who);
    EXPECT_EQ(tower().fights(), 3);
    EXPECT_EQ(tower().wins(), 1);
    EXPECT_EQ(tower().losses(), 1);
}

TEST_F(TowerLadder, OpponentsStayUntilTheyAreBeatenOrPaidFor)
{
    client.open<HeavenRushTowerMain>();
    seekOpponent();
    const auto first = offered();
    ASSERT_EQ(first.size(), std::size_t{tower::opponents});
    client.tap(client.shown<HeavenRushTowerMatch>()->get("Button_close"));
    auto& match = seekOpponent();
    EXPECT_EQ(offered(), first);

    client.tap("Button_change_opponents");
    client.pass(0.5);
    const auto second = offered();
    // Just one price is missing from the 100, so neither of the two searches before has cost
    // anything.
    EXPECT_EQ(client.player().info().cash(), 100 - tower::opponentsCash);
    EXPECT_EQ(app.GameSession->getPlayerInfo().cash, client.player().info().cash());
    // Stricter than comparing the sets: not one of the foes who were paid away may be among the
    // new ones.
    for (const std::int64_t id : second) EXPECT_FALSE(first.contains(id));

    // A fight that never ends costs its challenge and nothing else.
    client.tap("Image_defender_1_background");
    client.tap(match.get("Button_start_fight"));
    Fight fight(client);
    fight.scene().leave();
    client.passUntilScene("MainScene");
    client.awaitScreen<HeavenRushTowerMain>();
    EXPECT_EQ(tower().fights(), 1);
    EXPECT_EQ(tower().history_size(), 0);
    seekOpponent();
    EXPECT_EQ(offered(), second);
}

TEST_F(TowerLadder, AfterALostAnswerTheOpponentsAreThoseOfTheServer)
{
    client.open<HeavenRushTowerMain>();
    seekOpponent();
    const auto first = offered();
    bool lost = false;
    // Installed after the first search, so the request that gets lost is the change of opponents.
    // The server handles it and takes the diamonds before its status is replaced by noConnection.
    client.device().Native = std::make_unique<engine::LocalSender>(
        [&](const std::string& path, const std::string& request) {
            server::Answer answer = client.server().handle(path, request);
            // std::exchange() returns the old value: the first match request finds false and is
            // lost, later ones find true and pass. Other paths stop at the comparison and leave
            // the flag alone.
            const bool now = path == api::HeavenRushTowerMatch.path && !std::exchange(lost, true);
            return engine::LocalSender::Reply{now ? engine::Native::noConnection : answer.status,
                                              std::move(answer.body)};
        });
    client.tap("Button_change_opponents");
    client.passUntilScene("MenuLogin");
    client.loop().scenes.replace(createFirstScene());
    client.returnToCity();
    EXPECT_NE(offered(), first);
    EXPECT_EQ(client.player().info().cash(), 100 - tower::opponentsCash) << "paid once";
    client.open<HeavenRushTowerMain>();
    seekOpponent();
    std::set<std::int64_t> shown;
    for (const auto& one : towerRecords().defenders_info.data) shown.insert(one.player_id());
    EXPECT_EQ(shown, offered());
}

TEST_F(TowerLadder, WhoHasFoughtEnoughBuysTheDayOnceMore)
{
    tower().set_fights(tower::challenges);
    const auto& main = client.open<HeavenRushTowerMain>();
    client.tap("Button_start_fight");
    client.awaitScreen<HeavenRushTowerQuickPurchase>();
    client.tap("Button_buy");
    client.pass(0.5);
    EXPECT_EQ(text(main, "Label_remain_times_num"), std::to_string(tower::challenges));
    EXPECT_EQ(client.player().info().cash(), 100 - tower::challengesCash);
    EXPECT_EQ(app.GameSession->getPlayerInfo().cash, client.player().info().cash());

    // Twice the day's number means that the bought challenges are used up as well. Only the server
    // knows of it yet, so the main screen is opened again.
    tower().set_fights(2 * tower::challenges);
    client.tap("Button_close");
    client.open<HeavenRushTowerMain>();
    client.tap("Button_start_fight");
    client.awaitScreen<HeavenRushTowerQuickPurchase>();
    client.tap("Button_buy");
    client.pass(0.5);
    EXPECT_EQ(client.toast(), "已到达重置次数上限");
    EXPECT_EQ(client.player().info().cash(), 100 - tower::challengesCash);
}

TEST_F(TowerLadder, HonourIsSpentInItsShop)
{
    constexpr int cheap = 1; // the row of the first goods
    const auto& goods = client.server().rules.honourGoods.get(cheap);
    // Enough for one purchase but not for two: at a price of 100 the player has 150, keeps 50
    // after the first and is refused the second.
    tower().set_honour(goods.price * 3 / 2);
    client.open<HeavenRushTowerMain>();
    client.tap("Button_honor_shop");
    const auto& shop = client.awaitScreen<HeavenRushTowerHonorShop>();
    const int item = goods.reward_list.at(0).id;
    const int before = app.GameSession->getPlayerInfo().itemNum(item);
    for (const char* const said : {"兑换成功", "荣誉不足"}) {
        client.tap("Button_exchange");
        client.pass(0.5);
        EXPECT_EQ(client.toast(), said);
        EXPECT_EQ(text(shop, "my_honor"), std::to_string(tower().honour()));
    }
    EXPECT_EQ(tower().honour(), goods.price * 3 / 2 - goods.price);
    const int count = before + goods.reward_list.at(0).num;
    // One reward and not two, on both sides: the refused exchange must not have added anything.
    EXPECT_EQ(app.GameSession->getPlayerInfo().itemNum(item), count);
    EXPECT_EQ(client.player().items().at(item), count);
}

TEST_F(TowerLadder, WhoStaysPastMidnightHasNewChallenges)
{
    stayUpLate(client);
    const auto left = [this] { return client.get<Label>("Label_remain_times_num").text(); };
    tower().set_fights(2);
    client.open<HeavenRushTowerMain>();
    const std::string before = left();
    client.pass(80);
    // The two fights from before midnight are given back, so 3 left would become 5.
    EXPECT_EQ(std::stoi(left()), std::stoi(before) + 2);
}

TEST_F(TowerLadder, WhenTheWeekEndsTheNewOneIsAskedFor)
{
    int asked = 0;
    client.server().on(
        api::HeavenRushTowerRankList,
        [&](const pb::HeavenRushTowerRankListRequest&, pb::HeavenRushTowerRankListResponse& reply) {
            reply.mutable_player_info()->set_player_id(1);
            // The first answer finds asked at 0 and gives 3 seconds. The second finds 1 and gives
            // a week, and as asked is 2 by the next line, the reward can be fetched.
            reply.set_countdown(asked++ ? tower::secondsAWeek : 3);
            reply.set_can_get_reward(asked > 1);
            reply.set_can_play(true);
        });
    client.open<HeavenRushTowerMain>();
    EXPECT_EQ(client.get<Label>("Label_days_num").text(), "0");
    // Longer than the countdown of 3 seconds, so the screen has to ask a second time by itself.
    client.pass(5);
    EXPECT_EQ(asked, 2);
    // The new week has already run for a moment, so 6 full days are left and not 7.
    EXPECT_EQ(client.get<Label>("Label_days_num").text(), "6");
    EXPECT_TRUE(client.get<engine::Widget>("Button_get_reward").touchEnabled());
}

TEST_F(TowerLadder, TheWeeksPlaceIsRewardedOnce)
{
    constexpr int best = 400;
    client.open<HeavenRushTowerMain>();
    const auto claim = [&] {
        client.tap("Button_get_reward");
        client.pass(0.5);
        return client.toast();
    };
    EXPECT_EQ(claim(), "") << "there is nothing yet, and the button is grey";
    // The points are entered under week.last and not under the running week, which is why score()
    // is still 0 below.
    const auto week = server::weekOf(client.server().now());
    (*tower().mutable_season()->mutable_scores())[week.last] = best;

    // The screen was opened before there was anything to fetch, and has to be opened again to
    // learn of the reward.
    client.tap("Button_close");
    client.open<HeavenRushTowerMain>();
    EXPECT_EQ(score(), 0);
    const int cash = client.player().info().cash();
    EXPECT_EQ(claim(), "领取成功！");
    EXPECT_GT(client.player().info().cash(), cash);
    EXPECT_EQ(app.GameSession->getPlayerInfo().cash, client.player().info().cash());
    EXPECT_EQ(claim(), "对不起，奖励已经领取");
}

} // namespace
