/*
 * Checks the quest manager in two ways. Some tests run a whole client against a rehearsal server:
 * they send a request, let time pass until the answer has come, and then compare quest states,
 * coins and diamonds. The tests on QuestRecords make the server's answers themselves and hand them
 * straight to the manager, so that no time has to pass. Both kinds read the results from the
 * shared app.quests(), which is why the order of requests and waits matters.
 */
#include "Quest.pb.h"
#include "game/player/PlayerInfo.hpp"
#include "game/quest/QuestManager.hpp"
#include "game/quest/QuestRequests.hpp"
#include "rehearsal/Client.hpp"
#include "rules/Tasks.hpp"
#include "tests/Services.hpp"

#include <gmock/gmock.h>

using ::testing::ElementsAre;
using Type = pb::DefineQuestItem;

namespace {

using QuestRecords = Services;

} // namespace

TEST(Quest, TheStoryGoesOnOnceAQuestIsDoneAndRewarded)
{
    Client client(player().withLevel(12));
    constexpr int first = 10001, second = 10002;
    ASSERT_EQ(app.quests().getCurrentMainQuestID(), first);
    // Reports the talk task once and waits for the answer. The same report is made twice below:
    // before the quest is accepted it changes nothing, and afterwards it completes the quest.
    const auto talk = [&] {
        PublicApi::Send_Task_Do(app.quests().getQuestDataByID(first)->tasks.at(task::talk), first,
                                1, {});
        client.pass(1);
    };
    talk();
    EXPECT_EQ(app.quests().getQuestState(first), QuestState::CANACCEPT)
        << "nobody had asked for it";
    PublicApi::Send_Quest_Accept(first, {});
    client.pass(1);
    EXPECT_EQ(app.quests().getQuestState(first), QuestState::INPROCESS);
    EXPECT_EQ(app.quests().getSceneNPCModel(first), "hero_003");
    talk();
    EXPECT_EQ(app.quests().getQuestState(first), QuestState::CANREWARD);
    EXPECT_EQ(app.quests().getSceneNPCModel(first), "hero_004") << "somebody else is grateful";

    // Both rounds expect the same sum, the coins from before plus one reward. The second request
    // asks for a reward that has been paid already, so isReward has to turn false again and no
    // more coins may come. This counts on coins being the first entry of the reward list.
    const int before = app.player().coin;
    for (const bool rewarded : {true, false}) {
        PublicApi::Send_Quest_Reward(first, {});
        client.pass(1);
        EXPECT_EQ(app.quests().isReward, rewarded);
        EXPECT_EQ(app.player().coin, before + app.quests().getQuestRewardList(first).front().num);
        EXPECT_EQ(app.player().coin, client.player().info().coin());
    }
    EXPECT_EQ(app.quests().getQuestState(first), QuestState::NOTEXECUT);
    EXPECT_EQ(app.quests().getCurrentMainQuestID(), second);

    PublicApi::Send_Quest_Accept(second, {});
    client.pass(1);
    PublicApi::Send_Quit_Quest(second, {});
    client.pass(1);
    EXPECT_EQ(app.quests().getQuestState(second), QuestState::CANACCEPT);
    // Taken after the quest was given up and before its details are asked for, so that the
    // comparison below shows whether the answer with the details changes the text or the state.
    const auto dialog = app.quests().getDialog(second);
    PublicApi::Send_Quest_Detail(second, {});
    client.pass(1);
    EXPECT_EQ(app.quests().getQuestState(second), QuestState::CANACCEPT);
    EXPECT_EQ(app.quests().getDialog(second), dialog);
    EXPECT_EQ(dialog.size(), 3u);
}

// The network is slow for one answer and quick for the next.
TEST(Quest, WhatIsDoneMeanwhileOutlastsALateAnswer)
{
    constexpr int daily = 20001, story = 10019;
    Client client(player().withLevel(12).withQuest(story, QuestState::CANREWARD));
    // A first list without delay, so that the daily quest is known before the race begins.
    PublicApi::Send_Quest_List(Type::TYPE_DAILY);
    client.pass(1);
    client.server().trouble.delay = 3;
    PublicApi::Send_Quest_List(Type::TYPE_DAILY);
    PublicApi::Send_Quest_Detail(story, {});
    // Lets the two slow requests get under way while the delay of three seconds still holds.
    // Without this moment they might be answered as quickly as the ones that follow.
    client.pass(0.1);
    client.server().trouble.delay = 0;
    PublicApi::Send_Quest_Accept(daily, {});
    PublicApi::Send_Quest_Reward(story, {});
    // After one second the quick answers are in and the slow ones are still on their way. After
    // five more the slow ones have come too, with their older view of both quests, and must not
    // undo what was accepted and rewarded.
    for (const double seconds : {1, 5}) {
        client.pass(seconds);
        EXPECT_EQ(app.quests().getQuestState(daily), QuestState::INPROCESS);
        EXPECT_GT(app.quests().getCurrentMainQuestID(), story);
    }
}

TEST(Quest, DiamondsFinishAQuest)
{
    Client client(player().withLevel(12).withDiamonds(100));
    constexpr int quest = 30001;
    PublicApi::Send_Quest_List(Type::TYPE_PERIOD);
    client.pass(1);
    ASSERT_EQ(app.quests().getQuestState(quest), QuestState::CANACCEPT);
    PublicApi::Send_Quest_Accept(quest, {});
    client.pass(1);
    const int price = app.quests().getQuestCash(quest);
    // The checks stand before the request, so the second round looks at what the first has done:
    // an offer that is one diamond short leaves the quest in progress and all 100 diamonds in
    // place. The full price is checked behind the loop.
    for (const int offer : {price - 1, price}) {
        EXPECT_EQ(app.quests().getQuestState(quest), QuestState::INPROCESS);
        EXPECT_EQ(app.player().cash, 100);
        PublicApi::Send_Quest_Do(quest, offer, {});
        client.pass(1);
    }
    EXPECT_EQ(app.quests().getQuestState(quest), QuestState::CANREWARD);
    EXPECT_EQ(app.player().cash, 100 - price);
    EXPECT_EQ(app.player().cash, client.player().info().cash());
}

TEST_F(QuestRecords, AQuestIsDoneWithTheLastOfItsTasks)
{
    constexpr int quest = 20001;
    pb::QuestListResponse list;
    list.mutable_response()->set_result(1);
    pb::QuestItemDailyPB& item = *list.add_dailylist();
    item.set_quest_id(quest);
    item.mutable_info()->set_isunlocked(1);
    item.mutable_info()->set_inprocess(1);
    for (const auto& [number, total] : {std::pair(task::visit, 3), std::pair(task::buy, 1)}) {
        pb::QuestTaskItemPB& task = *item.mutable_info()->add_tasks();
        task.set_task_id(number);
        task.set_total(total);
    }
    app.quests().setQuestList(Type::TYPE_DAILY, list);

    pb::DoQuestResponse paid;
    paid.mutable_response()->set_result(1);
    paid.set_quest_id(quest);
    // The answer takes 9 diamonds where 10 were offered. Since the two don't match, the quest
    // doesn't count as paid for, although the result says yes.
    paid.set_delta_cash(-9);
    app.quests().setQuestDo(paid, 10);
    EXPECT_FALSE(app.quests().isQuestDo) << "another price";

    // The number is what has been done since the last report and not the sum so far: 2 visits and
    // then 1 make the 3 that are asked for. The purchase is complete after the first report, but
    // the quest waits for the visits.
    const auto report = [](int number, int num) {
        pb::DoTaskResponse done;
        done.mutable_response()->set_result(1);
        done.set_task_id(number);
        app.quests().setTaskDo(done, num, quest);
        return app.quests().getQuestState(quest);
    };
    EXPECT_EQ(report(task::buy, 1), QuestState::INPROCESS);
    EXPECT_EQ(report(task::visit, 2), QuestState::INPROCESS);
    EXPECT_EQ(report(task::visit, 1), QuestState::CANREWARD);
}

TEST_F(QuestRecords, TheDayOfQuestsBeginsAtTwoInTheMorning)
{
    constexpr int daily = 20001, eightOClock = 30001;
    constexpr int midnight = 1767196800; // in China
    // Seconds since midnight, and what both countdowns should say then. The day turns at 7200, so
    // at 10800 there are 86400 - 3600 = 82800 seconds left. The other quest starts at 28800, which
    // is 18000 seconds away at 10800. Once it has begun, its countdown runs to the end of the day
    // like the daily one: 7200 + 86400 - 28800 = 64800.
    const struct
    {
        int time;
        int untilNextDay;
        int untilStart;
    } cases[] = {{7199, 1, 21601},
                 {7200, 86400, 21600},
                 {10800, 82800, 18000},
                 {28800, 64800, 64800}, // it has begun
                 {84600, 9000, 9000}};
    for (const auto& one : cases) {
        pb::QuestListResponse list;
        list.mutable_response()->set_result(1);
        list.set_timestamp(midnight + one.time);
        list.add_dailylist()->set_quest_id(daily);
        list.add_periodlist()->set_quest_id(eightOClock);
        // One reply carries both lists and is handed over once for each type.
        app.quests().setQuestList(Type::TYPE_DAILY, list);
        app.quests().setQuestList(Type::TYPE_PERIOD, list);
        EXPECT_EQ(app.quests().getQuestCountdown(daily), one.untilNextDay) << one.time;
        EXPECT_EQ(app.quests().getQuestCountdown(eightOClock), one.untilStart) << one.time;
    }
}

TEST_F(QuestRecords, EachBracketOfADialogIsALine)
{
    // An empty text gives one empty line and not an empty list. Brackets have to follow each other
    // directly: with a space between them the first line keeps its closing bracket.
    const std::pair<const char*, std::vector<std::string>> cases[] = {
        {"(A)(B)(C)", {"A", "B", "C"}}, {"(你好)", {"你好"}}, {"", {""}}, {"(A) (B)", {"A)", "B"}}};
    QuestInfo quest(0);
    for (const auto& [text, lines] : cases) {
        quest.define.accept_dialog = text;
        EXPECT_EQ(quest.getAcceptDialog(), lines) << text;
    }
}
