/*
 * Checks which ways are offered to an item or to experience, and when they can be followed. A
 * Client is set up first for a player of some level, since getWays and getExperienceWays are given
 * no player and answer from the running app. A way that is closed is still listed, but its go is
 * empty. Activities and sections are changed in the app's own data, and the ways are then asked
 * for again.
 */
#include "engine/Button.hpp"
#include "engine/Label.hpp"
#include "game/App.hpp"
#include "game/campaign/UIStageDetail.hpp"
#include "game/city/FastGo.hpp"
#include "game/city/ItemWays.hpp"
#include "game/city/MainScene.hpp"
#include "game/player/GameData.hpp"
#include "game/player/PlayerInfo.hpp"
#include "rehearsal/Client.hpp"

#include <gmock/gmock.h>

#include <algorithm>

using namespace testing;

namespace {

constexpr int kite = 160001; // two stages drop it

// Ways without a number are left out, so only numbered ones are compared, in their order.
std::vector<std::string> numbers(const std::vector<ItemWay>& ways)
{
    std::vector<std::string> all;
    for (const ItemWay& way : ways)
        if (!way.number.empty()) all.push_back(way.number + (way.go ? "" : " closed"));
    return all;
}

// The result points into the given list. With a temporary, as in wayNamed(getWays(70001), ...), it
// may be used only within that same expression.
const ItemWay& wayNamed(const std::vector<ItemWay>& ways, std::string_view text)
{
    const auto found = std::ranges::find(ways, text, &ItemWay::text);
    if (found == ways.end()) throw std::runtime_error("no way by that name");
    return *found;
}

} // namespace

TEST(Navigator, LeadsFromAMissingItemToAStageThatDropsIt)
{
    Client client(player().withLevel(12).withStage(10101));
    auto& navigator = client.open<FastGo>({.target = kite});
    EXPECT_EQ(navigator.get<Label>("Label_item_num").text(), "0");
    EXPECT_THAT(numbers(getWays(kite)), ElementsAre("1-1", "2-14 closed"));
    client.pass(0.5);
    client.tap(navigator.get("ListView_way_list").get("Button_go"));
    auto& stage = client.awaitScreen<UIStageDetail>();
    EXPECT_THAT(stage.get<Label>("txt_title").text(), HasSubstr("萝卜先动的手"));
    EXPECT_FALSE(client.shown<FastGo>());
}

TEST(Navigator, ExperienceHasFourWays)
{
    for (const int level : {4, 10}) {
        Client client(player().withLevel(level));
        client.tap("pb_exp_bg");
        client.awaitScreen<FastGo>();
        const auto ways = getExperienceWays();
        ASSERT_EQ(ways.size(), 4);
        EXPECT_TRUE(wayNamed(ways, "挑战副本").go);
        // Level 4 is below both limits and level 10 meets both, so each of these ways is seen
        // closed and open.
        EXPECT_EQ(wayNamed(ways, "购买经验瓶").go != nullptr, level >= 5);
        EXPECT_EQ(wayNamed(ways, "接悬赏令").go != nullptr, level >= 10);
    }
}

TEST(Navigator, NobodyIsPromisedALevelThatThereIsNot)
{
    Client client(player().withLevel(50));
    client.tap("pb_exp_bg");
    client.awaitScreen<FastGo>();
    EXPECT_THAT(client.get<Label>("Label_item_information").text(), HasSubstr("升级到50级"));
}

// An item of each reward, how far the player is in that activity, and whether he could take it now.
TEST(Navigator, ARewardCanBeTakenOnItsDay)
{
    Client client(player().withLevel(25));
    auto& activities = app.GameSession->getPlayerInfo().getActivityData();
    struct Case
    {
        int item;
        int activity;
        int value;
        std::vector<int> complete;
        bool usable;
    };
    // For 70001, day 12 is 7 + 5; the day after is refused even with the reward complete. For
    // 100016 the third flag decides, as {0, 0, 1} passes and {1, 1, 0} does not.
    const std::vector<Case> cases{
        {70001, 1, 12, {1}, true}, // the fifth day of the second week
        {70001, 1, 12, {0}, false},
        {70001, 1, 13, {1}, false},
        {100016, 2, 30, {0, 0, 1}, true},
        {100016, 2, 30, {1, 1, 0}, false},
        {100016, 2, 29, {1, 1, 1}, false},
        {10001, 7, 300, {0, 1, 0, 0}, true},
        {10001, 7, 299, {1, 1, 1, 1}, false},
        {80102, 8, 25, {1, 1}, true},
        {80102, 8, 19, {1, 1}, false},
        {80102, 8, 25, {1, 0}, false},
    };
    for (const Case& one : cases) {
        // Without this, the activity of an earlier case would still be there for the next one.
        activities.clear();
        activities[one.activity] = {
            .type = one.activity, .value = one.value, .complete = one.complete, .times = {}};
        EXPECT_EQ(wayNamed(getWays(one.item), "活动获取").go != nullptr, one.usable)
            << one.item << " at " << one.value;
    }
    // With no activity known at all, 70001 is closed but 80102 stays open.
    activities.clear();
    EXPECT_FALSE(wayNamed(getWays(70001), "活动获取").go);
    EXPECT_TRUE(wayNamed(getWays(80102), "活动获取").go);
}

TEST(Navigator, HellIsOpenOnceADay)
{
    Client client(player().withLevel(30));
    auto& road = app.GameData->sections.get(1000103);
    constexpr int messenger = 100011;
    EXPECT_EQ(numbers(getWays(messenger)).front(), "1-1-3 closed");
    road.can_play = 1;
    EXPECT_EQ(numbers(getWays(messenger)).front(), "1-1-3");
    // Having been played outweighs can_play, which is still 1 here.
    road.is_play = 1;
    EXPECT_EQ(numbers(getWays(messenger)).front(), "1-1-3 closed");
}
