/*
 * Plays quests through the city's own widgets: a test enters with a prepared player, taps buttons
 * by their names, waits until the quest panel opens and reads its labels. The fixture holds the
 * client, which exists only after enter(), so that call comes first. Tests that need a
 * disagreement change the server's player or the device's PlayerInfo behind the other's back.
 * Several end by comparing both sides, since a panel that looks right may still stand on wrong
 * records.
 */
#include "engine/Button.hpp"
#include "engine/Label.hpp"
#include "game/App.hpp"
#include "game/campaign/UIStageSelect.hpp"
#include "game/city/CityMap.hpp"
#include "game/city/CityQuests.hpp"
#include "game/city/MainScene.hpp"
#include "game/city/NPC.hpp"
#include "game/player/PlayerInfo.hpp"
#include "game/quest/QuestManager.hpp"
#include "game/quest/QuestRequests.hpp"
#include "game/quest/UIQuest.hpp"
#include "game/shop/UIShopFastBuy.hpp"
#include "tests/SameRecords.hpp"

#include <optional>

namespace {

// Quests as a player meets them in the city.
class QuestPanel : public testing::Test
{
protected:
    // Ends the session of an earlier call, if there is one, before the new client is made. The
    // half second lets the city appear before anything is tapped.
    void enter(const SamplePlayer& who)
    {
        client.emplace(who);
        client->pass(0.5);
    }
    // Only for use while the city is shown, since the pointer is followed without a check.
    MainScene& city() { return *client->shown<MainScene>(); }
    bool open() { return city().quests().panel().visible(); }
    // Waits for the panel itself and not for a fixed time, because the hero may have to walk to
    // somebody first and the way differs from quest to quest.
    void awaitPanel()
    {
        client->passUntil([this] { return open(); });
    }
    // Anywhere but on a button.
    void touchOn()
    {
        client->tap({667, 640});
        client->pass(0.5);
    }
    std::string text(const char* label) { return client->get<Label>(label).text(); }
    bool shows(const char* widget) { return client->get<Node>(widget).shown(); }
    void press(const char* button)
    {
        client->tap(button);
        client->pass(0.5);
    }

    // Empty until enter() is called. A test can reset it to end one player's session and begin
    // another's.
    std::optional<Client> client;
};

} // namespace

TEST_F(QuestPanel, TheTrackerLeadsThroughAQuestToTheNext)
{
    enter(player());
    client->tap("btnQuest");
    EXPECT_FALSE(open()) << "first he walks there";
    awaitPanel();
    EXPECT_EQ(text("quest_name"), "初来乍到");
    EXPECT_EQ(text("quest_type"), "剧情任务");
    EXPECT_EQ(text("quest_state"), "新任务");
    press("c_btn_quest");
    EXPECT_EQ(text("quest_state"), "进行ing");
    EXPECT_TRUE(shows("hero_tx")) << "he answers, and hears nothing twice";
    EXPECT_EQ(text("btn_iknow"), "点击继续");
    touchOn();
    EXPECT_TRUE(shows("npc_tx")) << "who has asked has the last word";
    EXPECT_EQ(text("btn_iknow"), "知道了");
    EXPECT_FALSE(shows("cash_btn_quest")) << "the first ones are not for sale";
    touchOn();
    EXPECT_FALSE(open()) << "now he looks for the other one";
    awaitPanel();
    EXPECT_EQ(text("quest_state"), "完成");
    const int coins = app.GameSession->getPlayerInfo().coin;
    press("reward_btn_quest");
    EXPECT_GT(app.GameSession->getPlayerInfo().coin, coins);
    expectWhatTheServerHolds(*client);
    // Nothing is tapped here: the reward alone has to bring up the next quest of the story.
    awaitPanel();
    EXPECT_EQ(text("quest_name"), "萝卜敲门");
    EXPECT_EQ(app.quests().getCurrentMainQuestID(), 10002);
}

TEST_F(QuestPanel, WhoLogsInWithAQuestDoneIsLedToItsReward)
{
    enter(player().withLevel(12).withQuest(10012, QuestState::CANREWARD));
    // No tap on the tracker comes before this. Entering the city with a finished quest has to be
    // enough.
    awaitPanel();
    EXPECT_EQ(text("quest_state"), "完成");
}

TEST_F(QuestPanel, TheStripWithGoodsLeadsToTheRewardOfWhoeverHadToSeeIt)
{
    enter(player().withLevel(6).withQuest(10012, QuestState::INPROCESS));
    // Seeing the strip is what this quest asks for, so opening and closing it completes the quest,
    // and the panel follows without a tap on the tracker.
    client->tap("energy_add");
    auto& strip = client->awaitScreen<UIShopFastBuy>();
    client->pass(0.5);
    client->tap(strip.get("ExitBtn"));
    awaitPanel();
    EXPECT_EQ(text("quest_state"), "完成");
}

TEST_F(QuestPanel, ARewardWaitsUntilThereIsRoomForIt)
{
    constexpr int quest = 10012, candy = 40001; // three pieces
    enter(player().withLevel(6).withItem(candy, 998).withQuest(quest, QuestState::CANREWARD));
    awaitPanel();
    press("reward_btn_quest");
    EXPECT_EQ(client->toast(), "道具背包已满。");
    EXPECT_EQ(app.quests().getQuestState(quest), QuestState::CANREWARD);
    expectWhatTheServerHolds(*client);
    // Only the server's bag changes. The device still counts 998 pieces, so the second press can
    // succeed only if the device leaves the decision to the server. Then 5 + 3 = 8 pieces fit.
    client->player().mutable_items()->at(candy) = 5;
    press("reward_btn_quest");
    EXPECT_EQ(client->player().items().at(candy), 8);
    EXPECT_EQ(app.quests().getCurrentMainQuestID(), 10013);
}

TEST_F(QuestPanel, WhoeverIsTouchedSpeaks)
{
    enter(player());
    // Calls what a touch on the figure would call, without looking for its place on the screen. If
    // nobody on the map has this number, nothing is called and the panel is awaited in vain.
    const auto touch = [this](int npc) {
        for (NPC* const one : city().map().npcs())
            if (one->id == npc) city().quests()._AddNpcCallBack(*one);
        awaitPanel();
    };
    // This one has no quest to offer: the panel shows his own name as its title, and a single
    // touch closes it.
    touch(5);
    EXPECT_EQ(text("quest_name"), "半夏先生");
    EXPECT_FALSE(shows("Image_7"));
    touchOn();
    EXPECT_FALSE(open());
    touch(1);
    EXPECT_EQ(text("quest_name"), "初来乍到");
    touchOn();
    EXPECT_FALSE(open()) << "who only asks says no more";
}

TEST_F(QuestPanel, DiamondsFinishWhatIsInProgress)
{
    constexpr int quest = 10019;
    enter(player().withLevel(12).withDiamonds(10).withQuest(quest, QuestState::INPROCESS));
    client->tap("btn_quest"); // tells it where he stands
    awaitPanel();
    // The button belongs to the last line of the talk, so it is hidden until the first line has
    // been touched away.
    EXPECT_FALSE(shows("cash_btn_quest"));
    touchOn();
    ASSERT_TRUE(shows("cash_btn_quest"));
    const int price = app.quests().getQuestCash(quest);
    EXPECT_EQ(text("cash_num"), std::to_string(price));
    // The price is higher than the 10 diamonds that both sides know of, so the press ends with a
    // message and the offer stays.
    press("cash_btn_quest");
    EXPECT_EQ(client->toast(), "钻石不足");
    EXPECT_TRUE(shows("cash_btn_quest"));

    // The server knows that he has none, whatever the device believes.
    PlayerInfo& me = app.GameSession->getPlayerInfo();
    // Now the device has just enough and the server still has 10. The refusal must leave the
    // device's number and the quest as they were.
    me.cash = price;
    press("cash_btn_quest");
    EXPECT_EQ(me.cash, price);
    EXPECT_TRUE(shows("cash_btn_quest"));
    EXPECT_EQ(text("quest_state"), "进行ing");

    // One diamond more than the price on both sides. The one that remains shows that exactly the
    // price was taken.
    me.cash = price + 1;
    client->player().mutable_info()->set_cash(price + 1);
    press("cash_btn_quest");
    EXPECT_EQ(me.cash, 1);
    EXPECT_EQ(text("quest_state"), "完成");
    expectWhatTheServerHolds(*client);
}

TEST_F(QuestPanel, ARefusedButtonComesBack)
{
    constexpr int quest = 10002;
    enter(player().withLevel(5).withQuest(quest, QuestState::CANACCEPT));
    client->tap("btnQuest");
    awaitPanel();
    // The server fails for this one press only. The error stays set during the half second in
    // which press() waits for the answer, and is gone before the next request. The button has to
    // be there again, or the player could not try once more.
    const auto pressInVain = [this](const char* button) {
        client->server().trouble.error = 1001;
        press(button);
        client->server().trouble.error = 0;
        EXPECT_TRUE(shows(button));
    };
    pressInVain("c_btn_quest");
    press("c_btn_quest");
    EXPECT_EQ(text("quest_state"), "进行ing");
    touchOn();
    touchOn();
    client->awaitScreen<UIStageSelect>().exitDownTo(Screen::Ground::city); // there it is done
    client->awaitScreen<MainScene>();
    client->pass(1);

    (*client->player().mutable_quests())[quest].set_paid(true);
    // The server's record has just been changed without the device hearing of it. The panel can
    // say that the quest is done only if this tap makes the device ask again.
    client->tap("btn_quest");
    awaitPanel();
    ASSERT_EQ(text("quest_state"), "完成");
    pressInVain("reward_btn_quest");
    touchOn();
    EXPECT_FALSE(open());
}

// Somebody reads until two in the morning, and then wants to be paid for yesterday.
TEST_F(QuestPanel, WhatIsRefusedSinceItHasChangedIsDrawnAsItIs)
{
    constexpr int daily = 20001;
    enter(player().withLevel(12).withQuest(daily, QuestState::CANREWARD));
    // Fetches the daily quests while the server still holds this one as done, so that the device
    // has a state which can grow old.
    PublicApi::Send_Quest_List(pb::DefineQuestItem::TYPE_DAILY);
    client->pass(0.5);
    city().quests().tell(daily);
    awaitPanel();
    ASSERT_EQ(text("quest_state"), "完成");
    // The server forgets the quest, as if a new day had begun, while the open panel still offers
    // the reward. After the refusal the panel has to show the quest as a new one that can be
    // accepted.
    client->player().mutable_quests()->erase(daily);
    press("reward_btn_quest");
    EXPECT_EQ(text("quest_state"), "新任务");
    EXPECT_TRUE(shows("c_btn_quest"));
    expectWhatTheServerHolds(*client);
}

TEST_F(QuestPanel, AfterTheLastQuestOfTheStoryNobodyAsksForMore)
{
    int last = 0;
    enter(player().withLevel(49));
    // The first visit serves only to find the last quest. The loop keeps the id it meets last, so
    // it counts on the list running in the order of the story.
    for (const auto& [id, quest] : app.quests().getQuestList(pb::DefineQuestItem::TYPE_THROWAWAY))
        last = id;
    client.reset();
    enter(player().withLevel(49).withQuest(last, QuestState::CANREWARD));
    client->tap("btnQuest");
    awaitPanel();
    press("reward_btn_quest");
    // Long enough for a next quest to open the panel, if there were one. Checking at once would
    // prove nothing.
    client->pass(5);
    EXPECT_FALSE(open());
    EXPECT_FALSE(shows("btnQuest"));
    expectWhatTheServerHolds(*client);
}
