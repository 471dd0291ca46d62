/*
 * Plays the learning of skills through the screens of a client and compares labels, toasts and
 * records with the price table and the server. A test describes a player, opens UISkill, taps a
 * slot in a hero's row and pays on the UISkillAtt panel that appears. The tests also reach into
 * what the server holds, to see how the client takes a refusal. Time has to be passed before the
 * effect of a tap on the records is read, while a toast can be read right after the tap.
 */
#include "engine/Label.hpp"
#include "game/App.hpp"
#include "game/city/FastGo.hpp"
#include "game/heroes/UISkill.hpp"
#include "game/heroes/UISkillAtt.hpp"
#include "game/player/GameData.hpp"
#include "game/player/PlayerInfo.hpp"
#include "game/quest/QuestManager.hpp"
#include "tests/SameRecords.hpp"

// Heroes learn skills, and bring them further.

namespace {

constexpr int warriorsBook = 80101;
constexpr int firstSkill = 1;
constexpr int secondSkill = 2;
constexpr int firstAutomatic = 5;
constexpr const char* coins = "jiesuo_jb";
constexpr const char* diamonds = "jiesuo_zs";

// A row carries its hero's card type as its tag. The hero has to be listed already, and the cast
// to a reference throws std::bad_cast if the child is not a Widget.
Widget& row(const UISkill& screen, int card_type)
{
    return dynamic_cast<Widget&>(
        *screen.get<ScrollView>("ScrollView_7").content().childByTag(card_type));
}

// Gives the panel now on screen. Whoever closes it has to call this again before the next tap, as
// the first test does between its slots.
UISkillAtt& openSkill(Client& client, const UISkill& screen, const char* slot, int card_type = 1)
{
    client.tap(row(screen, card_type).get(slot));
    return client.awaitScreen<UISkillAtt>();
}

void tapAndWait(Client& client, const Node& widget)
{
    client.tap(widget);
    client.pass(1);
}

TEST(Learning, IsPaidWithBooksOrDiamondsAndIsWhatTheServerHolds)
{
    constexpr int learnOne = 10008;
    Client client(player()
                      .withLevel(12)
                      .withSkill(firstSkill, 1)
                      .withSkill(secondSkill, 0)
                      .withSkill(firstAutomatic, 0)
                      .withQuest(learnOne, QuestState::INPROCESS)
                      .withItem(warriorsBook, 4)
                      .withCoins(10000)
                      .withDiamonds(50));
    auto& screen = client.open<UISkill>();
    client.pass(0.5);
    const int cash = app.player().cash, coin = app.player().coin;

    auto* panel = &openSkill(client, screen, "slot_2");
    EXPECT_EQ("暂未解锁", panel->get<Label>("att_skill_ms").text());
    tapAndWait(client, panel->get("item_1"));
    client.awaitScreen<FastGo>().exit(); // where more of these books can be won
    client.pass(0.5);
    tapAndWait(client, panel->get(coins));
    EXPECT_EQ("解锁成功", client.toast());
    EXPECT_EQ("升级技能", panel->get<Label>("layer_name").text()) << "the next step is shown";
    tapAndWait(client, panel->get("att_close"));
    EXPECT_EQ("1", row(screen, 1).get("slot_2").get<Label>("skill_level").text());
    EXPECT_TRUE(row(screen, 1).get("slot_2").get("skill_badge").visible());

    panel = &openSkill(client, screen, "slot_5");
    tapAndWait(client, panel->get(diamonds));
    tapAndWait(client, panel->get("att_close"));
    panel = &openSkill(client, screen, "slot_1");
    tapAndWait(client, panel->get(coins));
    EXPECT_EQ("升级成功", client.toast());

    // Level 1 is the price of learning a skill and level 2 that of its first improvement.
    const auto price = [](int level) -> const define::SkillUpgrade& {
        return app.GameData->skillUpgrades.get(define::SkillUpgrade::key(1, level));
    };
    // Three steps take books: slots 2 and 5 are learnt at the price of level 1, and slot 1 goes on
    // to level 2. Diamonds stand in for coins, not for books, so the step paid with diamonds
    // counts here too.
    EXPECT_EQ(4 - 2 * price(1).books.front().num - price(2).books.front().num,
              app.player().getSkillBookList().at(warriorsBook).num);
    EXPECT_EQ(cash - price(1).cash, app.player().cash);
    EXPECT_EQ(coin - price(1).coin - price(2).coin, app.player().coin);

    tapAndWait(client, panel->get("att_close"));
    tapAndWait(client, screen.get("close"));
    expectWhatTheServerHolds(client);
    EXPECT_EQ(QuestState::CANREWARD, app.GameSession->getQuest().getQuestState(learnOne));
}

TEST(Learning, SaysWhatIsMissing)
{
    // Plenty of everything, so that only the level can be lacking; some cases then replace one
    // amount to make just that one short.
    const auto rich = [](int level) {
        return player().withLevel(level).withCoins(100000).withDiamonds(5000).withItem(warriorsBook,
                                                                                       20);
    };
    struct Case
    {
        SamplePlayer who;
        const char* slot;
        const char* button;
        const char* toast;
        int card_type = 1;
    };
    // In the last case the hero has level 5 and the player level 4, and the toast still asks for
    // level 5: the player's level counts, not the hero's.
    const Case cases[]{
        {rich(9), "slot_3", diamonds, "14级可解锁高跟踏地，请亲再努力一下呦"},
        {rich(12), "slot_1", coins, "13级可解锁下一级王冠很重，请亲再努力一下呦"},
        {rich(12).withSkill(firstSkill, 1).withCoins(2799), "slot_1", coins, "金币不足"},
        {rich(12).withSkill(firstSkill, 1).withDiamonds(39), "slot_1", diamonds, "钻石不足"},
        {player().withLevel(12).withSkill(firstSkill, 1).withCoins(100000), "slot_1", coins,
         "材料不足"},
        {rich(50), "slot_1", coins, "已达到等级上限"},
        {rich(9).withSkill(firstSkill, 1), "slot_1", coins, "10级可解锁技能升级，请亲再努力一下呦"},
        {rich(4).withHero(1003, 1, 5).withSkill(firstAutomatic, 0, 1003), "slot_1", diamonds,
         "5级可解锁技能解锁，请亲再努力一下呦", 1003},
    };
    for (const Case& one : cases) {
        Client client(one.who);
        auto& screen = client.open<UISkill>();
        client.pass(0.5);
        auto& panel = openSkill(client, screen, one.slot, one.card_type);
        client.pass(0.5);
        const auto before = belongings();
        // Not tapAndWait: the toast is read at once, and the wait afterwards lets a late answer
        // show up in the belongings.
        client.tap(panel.get(one.button));
        EXPECT_EQ(one.toast, client.toast());
        client.pass(1);
        EXPECT_EQ(before, belongings());
    }
}

TEST(Learning, ListsTheMainHeroThenTheLineUpsThenTheBest)
{
    Client client(player()
                      .withLevel(20)
                      .withHero(1010, 1, 9)
                      .withHero(1011, 1, 12)
                      .withHero(1012, 3, 2)
                      .withLineUp({1005, 1002}));
    auto& screen = client.open<UISkill>();
    client.pass(1);
    std::vector<int> shown;
    for (const auto& node : screen.get<ScrollView>("ScrollView_7").content().children())
        shown.push_back(node->tag());
    // After the main hero and the line-up in its given order, stars count before levels: 1012 with
    // three stars and level 2 stands before 1011 with one star and level 12.
    EXPECT_EQ((std::vector{1, 1005, 1002, 1012, 1011, 1010, 1001}), shown);
    client.tap(row(screen, 1005).get("slot_4"));
    EXPECT_EQ("被动技：暂未开放", client.toast());
}

TEST(Learning, ASkillThatTheServerRefusesToTellOfCanBeTappedAgain)
{
    Client client(player().withLevel(20).withHero(1003, 1, 10));
    auto& screen = client.open<UISkill>();
    client.pass(0.5);
    const auto owned = client.player().info();
    client.player().mutable_info()->clear_slavelist();
    // The server no longer knows hero 1003, so it refuses the question and no panel opens. The
    // second tap must ask again, which it could not if the first question were still held to be
    // under way.
    tapAndWait(client, row(screen, 1003).get("slot_1"));
    EXPECT_FALSE(client.shown<UISkillAtt>());

    *client.player().mutable_info() = owned;
    auto& panel = openSkill(client, screen, "slot_1", 1003);
    EXPECT_EQ("升级技能", panel.get<Label>("layer_name").text());
}

} // namespace
