/*
 * Plays the quest board through a whole client: cards are found by the name of their quest and
 * tapped, and the results are read from the screens, from the game's quest states and from the
 * server's records. The fixture holds the client and a pointer to the open board. That pointer has
 * to be set anew whenever the board is opened again, since the helpers search the board it points
 * to. Time is moved either by running the client or by setting its clock ahead.
 */
#include "engine/Label.hpp"
#include "engine/PageView.hpp"
#include "engine/ScrollView.hpp"
#include "game/campaign/UIStageSelect.hpp"
#include "game/city/CityQuests.hpp"
#include "game/city/MainScene.hpp"
#include "game/pieces/TimeText.hpp"
#include "game/quest/UIPostReward.hpp"
#include "game/quest/UIQuest.hpp"
#include "game/shop/UIShopFastBuy.hpp"
#include "rules/Tasks.hpp"
#include "server/quest.hpp"
#include "tests/SameRecords.hpp"

#include <optional>

namespace {

// The slots of a page are named bounty_1 to bounty_6, so the number serves for building the names
// too.
constexpr int cardsOnPage = 6;

// The board, as a player works on it.
class Bounties : public testing::Test
{
protected:
    // Replaces an earlier client, if there is one, so what a test held from it is gone.
    void open(const SamplePlayer& who)
    {
        client.emplace(who);
        board = &client->open<UIPostReward>();
    }
    int pages() { return board->get<PageView>("PageView_58").count(); }
    // By the name of its quest; nothing if it isn't there.
    Widget* card(const std::string& name)
    {
        auto& view = board->get<PageView>("PageView_58");
        for (int page = 0; page < view.count(); ++page)
            for (int i = 1; i <= cardsOnPage; ++i) {
                auto& one = view.item(page).get<Widget>(fmt::format("bounty_{}", i));
                // A hidden slot isn't a card, whatever text its label holds.
                if (!one.visible() || one.get<Label>("name").text() != name) continue;
                // Finding a card also turns to its page, so that the caller can tap it. Tests
                // about the current page must therefore look at the slots themselves.
                view.setPage(page);
                client->pass(0.1);
                return &one;
            }
        return nullptr;
    }
    void press(const Node& what)
    {
        client->tap(what);
        client->pass(1);
    }

    std::string text(const char* label) { return client->get<Label>(label).text(); }
    // Whoever has the quest of a card speaks about it.
    void follow(const std::string& name)
    {
        press(*card(name));
        // The tap on the card leads back to the city, whose panel opens after a while. From here
        // on the board is no longer what is shown.
        const UIQuest& panel = client->shown<MainScene>()->quests().panel();
        client->passUntil([&panel] { return panel.visible(); });
        // A failed ASSERT ends this helper but not the test that called it.
        ASSERT_EQ(text("quest_name"), name);
    }
    // Taps a fixed point, not a widget, to move the talk on by one step.
    void touchOn()
    {
        client->tap({667, 640});
        client->pass(0.5);
    }
    // An accepted quest has led the player to the map, where it is done.
    void returnToBoard()
    {
        client->awaitScreen<UIStageSelect>().exitDownTo(Screen::Ground::city);
        client->awaitScreen<MainScene>();
        client->pass(1);
        // The board that was open before the map is not the one on show now, so the pointer is
        // renewed.
        board = &client->open<UIPostReward>();
    }
    // As if some hours had gone by.
    void skipTo(int secondsBeforeNextDay)
    {
        // Quest 20001 is a daily one, so its countdown tells how far the next day is. With 5
        // given, the clock goes ahead by all but the last 5 seconds. The game itself runs on at
        // the next pass().
        const int left = app.quests().getQuestCountdown(20001);
        client->clock().advance(left - secondsBeforeNextDay);
    }

    // Optional, because a client is built from the player that the test chooses, and a test may
    // build several in turn.
    std::optional<Client> client;
    UIPostReward* board = nullptr;
};

} // namespace

TEST_F(Bounties, ADaysWorkIsAcceptedDonePaidGivenUpAndClaimed)
{
    open(player().withLevel(12).withDiamonds(100));
    const std::string meals = "今天也要吃饭", luck = "手气还在吗", pets = "宠物也要哄";
    EXPECT_EQ(pages(), 2);

    // One is done
    follow(meals);
    press(client->get<Node>("c_btn_quest"));
    touchOn();
    touchOn();
    // The three fights are not played: the server is told of three wins at 10101. The 3/3 on the
    // card shows that the client has learned of them.
    server::countTask(client->server().rules, client->player(), task::win, 10101, 3);
    returnToBoard();
    EXPECT_EQ(card(meals)->get<Label>("hp_num").text(), "3/3");
    follow(meals);
    EXPECT_EQ(text("quest_state"), "完成");
    press(client->get<Node>("reward_btn_quest"));
    expectWhatTheServerHolds(*client);

    // one paid for
    board = &client->open<UIPostReward>();
    EXPECT_FALSE(card(meals)) << "for today";
    follow(luck);
    press(client->get<Node>("c_btn_quest"));
    touchOn();
    // Paying finishes the quest without a fight, so the reward can be taken at once. It costs 20
    // of the 100 diamonds.
    press(client->get<Node>("cash_btn_quest"));
    press(client->get<Node>("reward_btn_quest"));
    EXPECT_EQ(app.GameSession->getPlayerInfo().cash, 80);
    expectWhatTheServerHolds(*client);

    // and one is too much.
    board = &client->open<UIPostReward>();
    follow(pets);
    press(client->get<Node>("c_btn_quest"));
    touchOn();
    touchOn();
    board = &client->open<UIPostReward>();
    const Node& giveUp = card(pets)->get("btn_fq");
    EXPECT_TRUE(giveUp.visible());
    press(giveUp);
    EXPECT_EQ(app.quests().getQuestState(20003), QuestState::CANACCEPT);
    // The card is looked up again: it stays on the board after giving up, but can't be given up a
    // second time.
    EXPECT_FALSE(card(pets)->get("btn_fq").visible());
    expectWhatTheServerHolds(*client);
}

// Two rewards wait here. follow() checks the name on the panel, so the story's reward must not
// push itself before the quest of the card that was pressed.
TEST_F(Bounties, WhatIsOpenForSomeWeeksIsPaidOnceADay)
{
    open(player()
             .withLevel(12)
             .withQuest(10002, QuestState::CANREWARD) // the story waits
             .withQuest(30001, QuestState::CANREWARD));
    const std::string watch = "月圆打更人";
    follow(watch);
    press(client->get<Node>("reward_btn_quest"));
    expectWhatTheServerHolds(*client);
    board = &client->open<UIPostReward>();
    // Though the quest is open for weeks, its card goes once the reward of the day has been taken.
    EXPECT_FALSE(card(watch));
}

TEST_F(Bounties, WhatIsBoughtForAQuestCounts)
{
    constexpr int quest = 30002; // two pieces of candy
    open(player().withLevel(12).withDiamonds(100).withQuest(quest, QuestState::INPROCESS));
    board->exit();
    client->awaitScreen<MainScene>();
    client->tap("energy_add");
    const auto& strip = client->awaitScreen<UIShopFastBuy>();
    client->pass(0.5);
    const auto& goods = strip.get<ScrollView>("ScrollView").content().children();
    const auto candy = std::ranges::find_if(goods, [](const auto& cell) {
        // The cell is a generic parameter, so the compiler needs the word template to read what
        // follows as a call with a type.
        return cell->template get<Label>("goodsName").text() == "体力糖×1";
    });
    ASSERT_NE(candy, goods.end());
    // After the first piece the quest is still going on; the second fulfils it. The cell is not
    // searched for again, so the strip must keep it after a purchase.
    for (const QuestState state : {QuestState::INPROCESS, QuestState::CANREWARD}) {
        press((*candy)->get("buyBtn"));
        EXPECT_EQ(app.quests().getQuestState(quest), state);
    }
    expectWhatTheServerHolds(*client);
}

TEST_F(Bounties, WhatIsClosedSaysSo)
{
    open(player().withLevel(12));
    press(*card("呼噜谷点名"));
    EXPECT_EQ(client->toast(), "尚未解锁，请达到等级再来试试吧");
    // A refused card must not lead to the city as an open one does.
    EXPECT_TRUE(client->shown<UIPostReward>());
}

TEST_F(Bounties, AtTwoInTheMorningTheBoardIsFullAgain)
{
    SamplePlayer sample = player().withLevel(12);
    // With the two below these make twelve quests, none of them to be done, so the board has no
    // page at all.
    for (int quest = 20001; quest <= 20010; ++quest) sample.withQuest(quest, QuestState::NOTEXECUT);
    for (const int quest : {30001, 30002}) sample.withQuest(quest, QuestState::NOTEXECUT);
    open(sample);
    EXPECT_EQ(pages(), 0);
    EXPECT_TRUE(board->get("all_done").visible());
    board->exit();
    skipTo(5);
    client->pass(1);
    client->passUntil([this] { return client->shown<MainScene>(); });
    board = &client->open<UIPostReward>();
    EXPECT_EQ(pages(), 0);
    // The board was opened within the last 5 seconds of the day and is still empty. These 8
    // seconds carry it over the hour while it is open, so it must fill itself without being opened
    // again.
    client->pass(8);
    EXPECT_EQ(pages(), 2);
    EXPECT_FALSE(board->get("all_done").visible());
    EXPECT_EQ(app.quests().getQuestState(20001), QuestState::CANACCEPT);

    // What is open for some weeks opens at its hour.
    constexpr int watch = 30001;
    press(*card("月圆打更人"));
    EXPECT_EQ(client->toast(), "任务暂时不可以进行");
    // For a quest that is not open yet the countdown runs to its opening, so going ahead by it
    // reaches the hour.
    client->clock().advance(app.quests().getQuestCountdown(watch));
    client->pass(1);
    client->passUntil([this] { return client->shown<MainScene>(); });
    client->open<UIPostReward>();
    EXPECT_EQ(app.quests().getQuestState(watch), QuestState::CANACCEPT);
}

TEST_F(Bounties, CountdownsGoOnWhateverIsDrawnAgain)
{
    open(player().withLevel(12).withQuest(20001, QuestState::INPROCESS));
    const auto left = [this] { return card("月圆打更人")->get<Label>("time").text(); };
    const int before = app.quests().getQuestCountdown(30001);
    EXPECT_EQ(left(), hoursText(before));
    client->pass(10);
    // Giving up another quest makes the board draw its cards again, which must not set the
    // countdown of this one back.
    press(card("今天也要吃饭")->get("btn_fq"));
    // 10 seconds of waiting and the 1 that press() takes make 11. The tolerance covers the short
    // waits in card() and the rounding.
    EXPECT_NEAR(app.quests().getQuestCountdown(30001), before - 11, 1);
    EXPECT_LE(left(), hoursText(before - 10));
}

TEST_F(Bounties, StayOnTheirPageWhenOneIsGivenUp)
{
    SamplePlayer sample = player().withLevel(16).withQuest(30001, QuestState::CANREWARD);
    // Eight quests under way and one reward make nine cards, enough for a second page.
    for (int quest = 20001; quest <= 20008; ++quest) sample.withQuest(quest, QuestState::INPROCESS);
    open(sample);
    const auto& view = board->get<PageView>("PageView_58");
    ASSERT_EQ(view.currentPage(), 0) << "where the reward waits";
    press(board->get("next"));
    // The slot is taken directly, as card() would turn the page itself and hide a "next" that
    // doesn't work.
    press(view.item(1).get("bounty_1").get("btn_fq"));
    EXPECT_EQ(view.currentPage(), 1);
    expectWhatTheServerHolds(*client);
}

TEST_F(Bounties, HaveAMarkInTheCityWhileARewardWaits)
{
    constexpr int last = 20007; // on the second page
    for (const QuestState state : {QuestState::INPROCESS, QuestState::CANREWARD}) {
        // A new client for each state. The board stays closed in this loop, so the mark has to
        // come from the quests and not from a visit to the board.
        client.emplace(player().withLevel(12).withQuest(last, state));
        client->pass(2);
        const bool waits = state == QuestState::CANREWARD;
        EXPECT_EQ(client->get<Node>("bounty_mark").visible(), waits);
    }
    // The client of the last round is still there, the one whose reward waits. The board should
    // open on the page of that reward.
    board = &client->open<UIPostReward>();
    auto& view = board->get<PageView>("PageView_58");
    bool inView = false;
    // Looks at the current page alone and without card(), which would turn to the right page and
    // make the check pass in any case.
    for (int i = 1; i <= cardsOnPage; ++i)
        inView |= view.item(view.currentPage())
                      .get<Widget>(fmt::format("bounty_{}", i))
                      .get<Label>("name")
                      .text() == app.GameSession->getQuest().getQuestName(last);
    EXPECT_TRUE(inView);
}
