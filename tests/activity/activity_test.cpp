/*
 * Tests the activities twice: first by direct requests to a server whose clock is a plain number,
 * then through the panels of a running client. The server tests write payments or VIP levels
 * straight into the player's record, move the clock, and read the progress or claim a gift. The
 * panel tests alter the same kind of record, let the client load it again, and tap as a player
 * would. Several of them end by comparing the client's records with a fresh load, so the panel's
 * own bookkeeping is tested too.
 */
#include "engine/Files.hpp"
#include "engine/Label.hpp"
#include "engine/ListView.hpp"
#include "game/activity/CDkey.hpp"
#include "game/activity/UIFtue.hpp"
#include "game/activity/UIFtueLB.hpp"
#include "game/activity/UIFtuePool.hpp"
#include "game/common/Find.hpp"
#include "game/scenes/LoginScene.hpp"
#include "game/shop/UIShopRachargeDiamond.hpp"
#include "game/shop/UIVip.hpp"
#include "server/activity.hpp"
#include "tests/Device.hpp"
#include "tests/SameRecords.hpp"

#include <gmock/gmock.h>

#include <algorithm>
#include <array>
#include <set>

using namespace testing;

namespace {

constexpr int hour = 60 * 60, day = 24 * hour;

// What the server counts and gives for coming, staying, growing and paying.
struct Activities : Test
{
    // Read once and shared by the tests of this fixture. The server looks at this same object, so
    // a change to a row takes effect at once, but it also outlives the test that made it and has
    // to be undone there.
    static Definitions& rules()
    {
        static Definitions shared = *server::readRules(engine::builtResources());
        return shared;
    }

    server::Player& join(const SamplePlayer& sample)
    {
        server::Player& joined = sample.join(server);
        device.enter(joined);
        return joined;
    }

    // Gives the error of the reply. In the tests below 0 means that the gift was given, 9001 that
    // it had been taken already, 9005 that it can't be had yet, and 9004 that the activity is
    // over.
    int claim(int type, int value)
    {
        pb::RewardLoginRequest request;
        request.set_type(type);
        request.set_value(value);
        device.ask(api::ActivityPB, request);
        return device.error;
    }

    // Asks the server afresh instead of looking into the record. Some tests throw the result away
    // and call this for what the server does when asked, such as sending the letters of a past
    // month. An activity that isn't there comes back as an empty message.
    pb::ActivityPB progress(int type)
    {
        const auto reply = device.ask(api::PlayerInfo);
        for (const auto& one : reply.player().activity())
            if (one.type() == type) return one;
        return {};
    }

    int untilOnlineGift()
    {
        pb::ActivityInfoRequest request;
        request.set_type(1);
        return device.ask(api::ActivityInfo, request).value(0);
    }

    // Heard of every half minute, as in the city.
    void stay(int seconds)
    {
        for (; seconds > 0; seconds -= 30) {
            // The last step may be shorter: 400 seconds are thirteen steps of 30 and one of 10.
            // Moving the clock without the broadcast would be an absence.
            now += std::min(seconds, 30);
            device.ask(api::BroadCast);
        }
    }

    std::int64_t now = 1'600'000'000; // a Sunday, 13 September 2020
    // The rules are static and outlive the server, so the pointer gets a deleter that does
    // nothing.
    server::Server server{{.rules = std::shared_ptr<const Definitions>(&rules(), [](auto*) {}),
                           .clock = [this] { return now; },
                           .folder = {},
                           .passwordCost = 16}};
    ::Device device{server};
};

} // namespace

TEST_F(Activities, TheVipBoxWaitsFromTheDayOnWhichSomebodyBecomesVip)
{
    auto& me = join(player());
    EXPECT_THAT(progress(3).complete(), ElementsAre(0)) << "nothing waits for others";
    EXPECT_EQ(claim(3, 0), 9005);
    // Written into the record directly, without a purchase. The next question to the server finds
    // the new level and opens the box.
    me.mutable_info()->set_vip(2);
    EXPECT_THAT(progress(3).complete(), ElementsAre(1));
    EXPECT_EQ(progress(3).value(), 2);
    EXPECT_EQ(claim(3, 2), 0);
    me.mutable_info()->set_vip(3);
    EXPECT_THAT(progress(3).complete(), ElementsAre(0)) << "a higher level opens no second box";
    now += day;
    EXPECT_THAT(progress(3).complete(), ElementsAre(1));
}

TEST_F(Activities, VipsGetTheRewardOfADaySeveralTimesOver)
{
    auto& me = join(player().withCoins(0).withVip(4));
    progress(1);
    // The amount is read from the rules, so the test holds when they change. The purse starts at
    // 0, and what it has afterwards is the reward alone: one share and two more for VIP 4.
    const int coins = server::activityRow(rules(), 1, 1)->reward_list.front().amount();
    EXPECT_EQ(claim(1, 1), 0);
    EXPECT_EQ(me.info().coin(), 3 * coins) << "two more";
}

TEST_F(Activities, OnlineGiftsComeOneAfterTheOtherAndEachTakesItsTime)
{
    join(player());
    stay(400);
    EXPECT_EQ(claim(7, 300), 9005) << "the first comes first";
    EXPECT_EQ(claim(7, 30), 0);
    EXPECT_EQ(claim(7, 30), 9001);
    // Of the 400 seconds only 30 were needed, but the other 370 aren't carried over: the second
    // gift asks for its full 300. After 290 it is still refused, and ten more open it.
    EXPECT_EQ(untilOnlineGift(), 300) << "the time counts anew";
    stay(290);
    EXPECT_EQ(claim(7, 300), 9005);
    stay(10);
    EXPECT_EQ(untilOnlineGift(), 0);
    EXPECT_EQ(claim(7, 300), 0);
    now += 5 * hour;
    EXPECT_EQ(untilOnlineGift(), 600) << "who was away was not online";
}

TEST_F(Activities, LaddersPayInTheirMonthAndAsOftenAsTheySay)
{
    auto& me = join(player());
    me.mutable_info()->set_accumulatedrecharge(1);
    // Leaves the traces of payments without making any: the sum for the monthly ladder, type 11,
    // and the number of payments on the matching rung of type 13.
    const auto recharge = [&](int yuan, int times) {
        for (auto& activity : *me.mutable_info()->mutable_activity()) {
            if (activity.type() == 11) activity.set_value(activity.value() + yuan * times);
            if (activity.type() != 13) continue;
            for (auto& rung : *activity.mutable_times())
                if (rung.value() == yuan) rung.set_alltimes(rung.alltimes() + times);
        }
    };
    EXPECT_EQ(claim(13, 30), 9005);
    recharge(30, 2);
    EXPECT_THAT((std::array{claim(13, 30), claim(13, 30), claim(13, 30)}), ElementsAre(0, 0, 9001));
    // Five payments of 30 yuan are now on record and two gifts have been taken. One more is given,
    // and the next is refused although two payments are left over.
    recharge(30, 3);
    EXPECT_EQ(claim(13, 30), 0);
    EXPECT_EQ(claim(13, 30), 9001) << "three times are all there is";

    // The month's sum is 150 by now: enough for the rungs of 30 and 98, but not for that of 198.
    EXPECT_THAT((std::array{claim(11, 30), claim(11, 30), claim(11, 198)}),
                ElementsAre(0, 9001, 9005));
    now += 17 * day; // the last of September
    EXPECT_EQ(claim(11, 98), 0);
    // Brings the sum to 218, past the rung of 198, which is deliberately not claimed. It is the
    // one gift still owed when the month turns.
    recharge(68, 1);
    const auto give = [](const std::vector<int>& chests) { // one amount, or one for each VIP level
        for (auto& [key, row] : rules().activities)
            if (row.type == 11 && row.value == 198) row.reward_list.front().num = chests;
    };
    give({3, 4});
    me.mutable_info()->set_vip(2);
    now += day;
    EXPECT_EQ(progress(11).value(), 0);
    EXPECT_EQ(me.mails(0).reward_list_size(), 2) << "what nobody has fetched, for 198 yuan";
    EXPECT_EQ(me.mails(0).reward_list(0).num(), 4) << "as much as if he had fetched it";
    give({3});
    EXPECT_EQ(claim(11, 30), 9005);
    EXPECT_EQ(claim(13, 30), 9005);

    const auto endOn = [](std::optional<define::Date> date) {
        for (auto& [key, row] : rules().activities)
            if (row.type == 11) row.end_date = date;
    };
    // The clock stands on the first of October, and the claim is refused for being over: the end
    // date itself no longer counts as open.
    endOn(define::Date{2020, 10, 1});
    EXPECT_EQ(claim(11, 30), 9004);

    EXPECT_EQ(progress(11).value(), 0);
    const auto& pack = server.rules.iaps.get(2);
    pb::ProductPurchaseRequest order;
    order.set_id(pack.id);
    order.set_rmb_num(static_cast<int>(pack.new_price));
    pb::ValidatePurchaseRequest receipt;
    // The order gives the id that the receipt has to name. The payment raises the total over all
    // time, while the sum of the ended ladder stays at 0.
    receipt.set_sid(device.ask(api::PurchaseDiamond, order).sid());
    receipt.set_receipt("paid");
    device.ask(api::PurchaseValidate, receipt);
    EXPECT_GT(me.info().accumulatedrecharge(), 1);
    EXPECT_EQ(progress(11).value(), 0) << "what comes too late doesn't count";
    // The rows are shared, so without this the ladder would be over for the tests that run later
    // in the same process.
    endOn({});
}

TEST_F(Activities, AMonthsGiftsComeInLettersThatShowThemAll)
{
    auto& me = join(player());
    now += 17 * day; // the last of September
    progress(11);
    for (auto& activity : *me.mutable_info()->mutable_activity())
        if (activity.type() == 11) activity.set_value(10'000);
    const int before = me.mails_size();
    now += day;
    progress(11);
    const int letters = me.mails_size() - before;
    EXPECT_GT(letters, 1);
    std::set<std::pair<int, std::string>> gifts;
    // New letters stand at the front, so the first ones are those that have just come.
    for (int i = 0; i < letters; ++i) {
        EXPECT_THAT(me.mails(i).reward_list_size(), AllOf(Ge(1), Le(5)));
        for (const auto& gift : me.mails(i).reward_list()) gifts.emplace(gift.type(), gift.id());
    }
    // Both sides are sets of type and id. They show that no kind of gift is missing or invented,
    // but say nothing of amounts or of gifts that occur twice.
    std::set<std::pair<int, std::string>> owed;
    for (const auto& [key, row] : rules().activities)
        if (row.type == 11)
            for (const auto& gift : row.reward_list)
                owed.emplace(gift.type, std::to_string(gift.id));
    EXPECT_EQ(gifts, owed);
}

TEST_F(Activities, GiftsThatNobodyCanGrowUpToCountAsTaken)
{
    join(player().withLevel(50));
    EXPECT_THAT(progress(8).complete(), ElementsAre(1, 1, 1, 1, 1, 0, 0, 0, 0));
    // Gifts are claimed by their place, counted from one: the fifth is the last that level 50
    // reaches, and its 1 turns into 0. The sixth has a 0 as well, yet is refused as not reached,
    // not as taken.
    EXPECT_EQ(claim(8, 5), 0);
    EXPECT_EQ(claim(8, 6), 9005);
    now += day;
    EXPECT_THAT(progress(8).complete(), ElementsAre(1, 1, 1, 1, 0, 0, 0, 0, 0));
}

TEST_F(Activities, WhoComesToTownFindsTwoLettersAndACodeThatWorks)
{
    device.registerAccount("newcomer", "pillows");
    device.logIn("newcomer", "pillows");
    EXPECT_TRUE(device.createRole("小满").playerinfo().have_new_mail());
    const auto mails = device.ask(api::ShowMail).mailinfo();
    ASSERT_EQ(mails.size(), 2);
    EXPECT_GT(mails[0].reward_list_size(), 0);
    EXPECT_EQ(mails[1].reward_list_size(), 0);

    pb::cdkeyRequest code;
    std::string text = mails[0].content();
    // The end of the match is where the code begins. Should the words be missing, this is the end
    // of the text, the code comes out empty, and the last expectation fails. A std::string is
    // searched for because the bare literal would bring its closing zero along.
    const auto at = std::ranges::search(text, std::string("兑换码 ")).end() - text.begin();
    code.set_cdkey(text.substr(static_cast<std::size_t>(at), 10));
    EXPECT_GT(device.ask(api::Cdkey, code).reward_list_size(), 0) << code.cdkey();
}

// --- As players see it

namespace {

struct ActivityPanel : Test
{
    // The present that new players get would hide the activities.
    ActivityPanel()
    {
        client.player().clear_items();
        PublicApi::Send_Player_Info_Bag();
        client.pass(0.2);
    }

    // Moves the clock and starts again from the first scene, so that the client logs in anew. With
    // 0 days it is only a new login, which also brings in what a test has written into the
    // player's record.
    UIFtue& comeBack(int days)
    {
        client.clock().advance(days * day);
        client.loop().scenes.replace(createFirstScene());
        client.returnToCity();
        return client.open<UIFtue>();
    }

    static bool hasDot(UIFtue& panel, int tab)
    {
        return panel.get<ListView>("Panel_3").item(tab).get("red_point").visible();
    }
    void choose(UIFtue& panel, int tab)
    {
        client.tap(panel.get<ListView>("Panel_3").item(tab));
        client.pass(0.2);
    }
    // And lets the box with the reward go.
    void press(const Node& button)
    {
        client.tap(button);
        client.pass(0.5);
    }

    // Everything that can be taken from the first page. Gives the number of the day in its week.
    int takeDay(UIFtue& panel)
    {
        // Stays 0 if no button is shown, that is, if the day's gift has been taken already.
        int taken = 0;
        for (int i = 1; i <= 7; ++i) {
            const Node& button = panel.get(fmt::format("item_{}", i)).get("Button_get");
            if (!button.shown()) continue;
            press(button);
            taken = i;
        }
        const auto* const month = findIn(app.GameSession->getPlayerInfo().getActivityData(), 2);
        for (std::size_t box = 0; box < 3; ++box) {
            // A 1 marks a box that can be opened now; the others are passed over. The entry for
            // the month must exist, as it is used unchecked.
            if (month->complete.at(box) != 1) continue;
            press(panel.get(fmt::format("Button_bx_{}", box + 1)));
            press(client.get("confirmBtn"));
            boxes.push_back(month->value);
        }
        return taken;
    }

    // Past the privileges to a pack of diamonds, and back.
    void rechargeOnTheWay(const char* pack)
    {
        client.tap("Button_vip");
        client.awaitScreen<UIVip>();
        client.tap("btn_czh");
        client.awaitScreen<UIShopRachargeDiamond>();
        client.tap(pack);
        client.tap("buy");
        client.pass(1);
        client.tap("vipBtn");
        client.pass(0.5);
        client.tap("Button_back");
        client.pass(1);
    }

    void takeLevelGifts()
    {
        // Marks the gifts for levels as gone on the server and has the client load that. They
        // share the second tab with the gifts for staying, and the dot there would otherwise be
        // lit from the start.
        for (auto& activity : *client.player().mutable_info()->mutable_activity())
            if (activity.type() == 8)
                for (auto& gift : *activity.mutable_complete()) gift = 0;
        PublicApi::Send_Player_Info_Player();
        client.pass(0.2);
    }

    std::vector<int> boxes; // the days of the month on which they were opened
    Client client{player().withLevel(20)};
};

} // namespace

TEST_F(ActivityPanel, WhoTakesAllThatWaitsSeesNoDotForTheRestOfTheDay)
{
    std::vector<int> days;
    for (int visit = 1; visit <= 45; ++visit) {
        SCOPED_TRACE(visit);
        // Visit 1 falls on the 14th of September, visit 18 on the first of October and visit 24 on
        // the 7th. Visit 25 leaps two days, to the 9th.
        auto& panel = comeBack(visit == 25 ? 2 : 1);
        ASSERT_TRUE(hasDot(panel, 0));
        days.push_back(takeDay(panel));
        EXPECT_FALSE(hasDot(panel, 0));
        if (visit == 1) {
            EXPECT_TRUE(hasDot(panel, 1)) << "two gifts for having grown";
            choose(panel, 1);
            press(panel.get("line_1").get("button_receive"));
            // The same line again: with the first gift gone, the second is taken from there.
            press(panel.get("line_1").get("button_receive"));
            EXPECT_FALSE(hasDot(panel, 1));
        }
        client.tap("Button_exit");
        client.pass(0.2);
        ASSERT_FALSE(client.get("yyhd_btn").childByTag(1)->visible());
    }
    // It was the 13th of September, and the 8th of October was missed.
    EXPECT_THAT(boxes, ElementsAre(2, 14, 2, 14));
    // Index 21 is visit 22. The days run 2, 3, 4 up to the 7th of October, and the missed day sets
    // the row back to 1 instead of letting it go on with 5.
    EXPECT_THAT(std::vector(days.begin() + 21, days.begin() + 27), ElementsAre(2, 3, 4, 1, 2, 3));
    expectWhatTheServerHolds(client);
}

TEST_F(ActivityPanel, GreetsWhoeverLogsIn)
{
    client.loop().scenes.replace(createFirstScene());
    client.passUntilScene("LoginConfirm");
    client.tap("Button_login");
    client.passUntilScene("StartGame");
    client.tap("Button_start_game");
    client.passUntilScene("MainScene");
    // Nothing is tapped to open the panel; it has to come up by itself after the login.
    client.awaitScreen<UIFtue>();
    EXPECT_TRUE(client.get("Panel_dl").shown());
    client.tap("Button_exit");
    EXPECT_TRUE(client.get("yyhd_btn").shown());
}

TEST_F(ActivityPanel, TheNextGiftForStayingCountsDownAndThenWaits)
{
    takeLevelGifts();
    auto& panel = client.open<UIFtue>({.page = "tj"});
    const auto item = [&](int gift) -> Node& { return panel.get(fmt::format("item{}", gift)); };
    EXPECT_FALSE(item(1).get<Widget>("Button_get").enabled());
    EXPECT_FALSE(hasDot(panel, 1));
    client.pass(31);
    EXPECT_TRUE(hasDot(panel, 1));
    press(item(1).get("Button_get"));
    EXPECT_TRUE(item(1).get("get_img").visible());
    EXPECT_EQ(item(2).get<Label>("countTime").text(), "05:00");
    // Changing the tabs makes the panel ask again, and this time the server refuses. The gift just
    // taken must still be shown as taken.
    client.server().trouble.error = 9005;
    choose(panel, 0);
    choose(panel, 1);
    client.server().trouble.error = 0;
    EXPECT_TRUE(item(1).get("get_img").shown()) << "a refusal shows what is known";
    // Five rounds of 61 seconds make 305, just over the 300 that the second gift takes.
    for (int minute = 0; minute < 5; ++minute) { // somebody who does nothing is led to the city
        client.pass(61);
        client.tap(panel.get("title"));
    }
    EXPECT_TRUE(hasDot(panel, 1));
    press(item(2).get("Button_get"));
    EXPECT_TRUE(item(2).get("get_img").visible());
    EXPECT_FALSE(item(3).get<Widget>("Button_get").enabled());
}

TEST_F(ActivityPanel, APackInALadderIsOpenedAtOnce)
{
    // With 400 the fourth rung is reached and the fifth is not; the list counts from 0, so these
    // are items 3 and 4.
    for (auto& activity : *client.player().mutable_info()->mutable_activity())
        if (activity.type() == 11) activity.set_value(400);
    PublicApi::Send_Player_Info_Player();
    client.pass(0.2);
    auto& panel = client.open<UIFtue>({.page = "ljcz"});
    auto& steps = panel.get("Panel_ljcz").get<ListView>("Panel_reward");
    EXPECT_TRUE(hasDot(panel, 4));
    EXPECT_FALSE(steps.item(4).get<Widget>("button_receive").enabled());
    client.tap("Image_jt2");
    client.pass(0.5);
    press(steps.item(3).get("button_receive"));
    constexpr int cake = 70016, energyBar = 40002;
    // The bag gets what was in the pack, not the pack itself.
    EXPECT_FALSE(client.player().items().contains(cake));
    EXPECT_GT(countIn(client.player().items(), energyBar), 0);
    EXPECT_FALSE(steps.item(3).get<Widget>("button_receive").enabled());
    expectWhatTheServerHolds(client);
}

TEST_F(ActivityPanel, TheSmallPackIsSoldOnceAndItsTabGoes)
{
    auto& panel = client.open<UIFtue>({.page = "yy"});
    press(panel.get("Panel_yy").get("Button_receive"));
    EXPECT_EQ(client.toast(), "尚未开启充值");
    // The first press was turned away because recharging was closed. Now it is open and the store
    // has a receipt to give, so the same button leads to a purchase. The switch belongs to the
    // whole app and is put back below.
    app.canRecharge = true;
    client.device().store.receipt = "paid";
    press(panel.get("Panel_yy").get("Button_receive"));
    press(panel.get("buy"));
    client.passUntil([this] { return !client.shown<UIFtue>(); });
    expectWhatTheServerHolds(client);
    app.canRecharge = false;
    auto& again = client.open<UIFtue>({.page = "yy"});
    // The page asked for no longer exists, so the panel falls back to its first one.
    EXPECT_TRUE(again.get("Panel_dl").shown());
    EXPECT_EQ(again.get<ListView>("Panel_3").count(), 6);
}

TEST_F(ActivityPanel, WhoHasBecomeVipMeanwhileFindsHisBoxThere)
{
    app.canRecharge = true;
    client.device().store.receipt = "paid";
    auto& panel = client.open<UIFtue>();
    // Clears the dot of the first tab, so that the one seen after the purchase can only come from
    // the VIP box. The panel stays open beneath the other screens and has to notice the change
    // itself.
    takeDay(panel);
    EXPECT_FALSE(hasDot(panel, 0));
    rechargeOnTheWay("part1");
    EXPECT_EQ(panel.get<Label>("Label_33").text(), "1");
    EXPECT_TRUE(hasDot(panel, 0));
    app.canRecharge = false;
}

TEST_F(ActivityPanel, TheSmallPackMayBeBoughtElsewhere)
{
    app.canRecharge = true;
    client.device().store.receipt = "paid";
    client.open<UIFtue>();
    rechargeOnTheWay("part7");
    EXPECT_FALSE(client.shown<UIFtue>()) << "it would sell the pack a second time";
    app.canRecharge = false;
}

TEST_F(ActivityPanel, ACodeIsTypedInWronglyRightlyAndTwice)
{
    auto& panel = client.open<UIFtue>({.page = "tj"});
    const auto type = [&](const char* code) {
        // The box stays open after a refusal and is used again; only a code that works closes it,
        // and then it has to be opened anew.
        if (!client.shown<CDkey>()) press(panel.get("Button_cdkey"));
        client.write("cd_key", code);
        press(client.get("btn_sure"));
        return client.toast();
    };
    EXPECT_EQ(type(""), "兑换码不能为空");
    // Nine characters are too few. The code with a hyphen has ten and fails for its character, and
    // the one in small letters passes both checks and fails only for not existing.
    EXPECT_EQ(type("ABCDEFGHI"), "您输入的兑换码长度无效");
    EXPECT_EQ(type("云端云端"), "您输入的兑换码长度无效");
    EXPECT_EQ(type("GOOD-NIGHT"), "您输入的兑换码字符无效");
    EXPECT_EQ(type("goodnight1"), "您输入的兑换码不存在") << "letters keep their case";
    EXPECT_TRUE(client.shown<CDkey>());
    type("GOODNIGHT1");
    EXPECT_FALSE(client.shown<CDkey>());
    expectWhatTheServerHolds(client);
    EXPECT_EQ(type("GOODNIGHT1"), "您已经领取过该批次的兑换礼包");
}

TEST_F(ActivityPanel, ThePoolIsOpenForAnHour)
{
    client.player().mutable_info()->set_vip(2);
    client.player().mutable_info()->set_energy(0);
    client.clock().advance(8 * hour + 30 * 60); // to 20:56
    client.loop().scenes.replace(createFirstScene());
    client.returnToCity();
    client.open<UIFtuePool>();
    press(client.get("Button_get"));
    EXPECT_EQ(client.toast(), "不在活动时间内");
    // Takes the clock past nine in the evening, when the pool opens; the refusal before came a few
    // minutes too early.
    client.pass(4 * 60);
    const int diamonds = client.player().info().cash();
    press(client.get("Button_SVIP"));
    press(client.get("btn_get"));
    EXPECT_EQ(client.player().info().cash(), diamonds + 15) << "what VIP 2 gets";
    EXPECT_FALSE(client.shown<UIFtueLB>());
    expectWhatTheServerHolds(client);
    press(client.get("Button_SVIP"));
    press(client.get("btn_get"));
    EXPECT_EQ(client.toast(), "奖励已领取");
    EXPECT_FALSE(client.shown<UIFtueLB>());
}

TEST_F(ActivityPanel, ANewDayBringsItsGiftsToWhoIsStillThere)
{
    takeLevelGifts();
    const auto now = client.clock().today();
    // Stops 20 seconds before midnight. At 12:26:40, for instance, 44,800 seconds of the day are
    // gone, and the clock moves on by 41,580. The login and the first gift have to fit into what
    // is left.
    client.clock().advance(day - 20 - (now.hour * hour + now.minute * 60 + now.second));
    EXPECT_EQ(takeDay(comeBack(0)), 1);
    client.tap("Button_exit");
    client.pass(0.2);
    EXPECT_FALSE(client.get("yyhd_btn").childByTag(1)->visible());
    // Midnight passes while the player stands in the city. The dot must come back without a new
    // login.
    client.pass(60);
    EXPECT_TRUE(client.get("yyhd_btn").childByTag(1)->visible());
    client.tap("yyhd_btn");
    EXPECT_EQ(takeDay(client.awaitScreen<UIFtue>()), 2);
}

TEST_F(ActivityPanel, WhoComesInTheMorningIsRemindedTheNextDay)
{
    client.loop().device = engine::Device::iphone;
    // The seconds from now to a time of today, negative if that time is past. Hence the whole day
    // added below: from after noon to 9:29 of the next morning.
    const auto untilToday = [this](int seconds) {
        const auto now = client.clock().today();
        return seconds - (now.hour * hour + now.minute * 60 + now.second);
    };
    client.clock().advance(day + untilToday(9 * hour + 29 * 60));
    auto& panel = comeBack(0);
    client.clock().advance(untilToday(9 * hour + 30 * 60));
    press(panel.get("item_2").get("Button_get"));
    // From 9:30 it is 26 and a half hours, or 95,400 seconds, to noon of the next day.
    EXPECT_EQ(client.device().pushes.waiting.at("LoginReward"), 95'400);
}
