/*
 * Plays one device against a server in the same process and checks when, how often and to whom
 * activity rewards are given. The server reads its clock from now, so a test moves time by adding
 * to now or through stay(). A test joins a player, edits the returned record right on the server,
 * then asks through the device: claim() for a reward, progress() for what waits. A claim answers 0
 * when it pays, 9005 when the reward is not open yet, 9001 when it is taken and 9004 when its time
 * is over.
 */
#include "Device.hpp"
#include "engine/Files.hpp"

#include <gmock/gmock.h>

#include <algorithm>
#include <array>

using namespace testing;

namespace {

constexpr int hour = 60 * 60, day = 24 * hour;

// What the server counts and gives for coming, staying, growing and paying.
struct Activities : Test
{
    static const Definitions& rules()
    {
        // Read once and kept until the program ends, so the tests share one set and the server
        // below can point to it with a deleter that does nothing.
        static const auto shared = server::readRules(engine::builtResources());
        return *shared;
    }

    server::Player& join(const SamplePlayer& sample)
    {
        server::Player& joined = sample.join(server);
        device.enter(joined);
        return joined;
    }

    int claim(int type, int value)
    {
        pb::RewardLoginRequest request;
        request.set_type(type);
        request.set_value(value);
        device.ask(api::ActivityPB, request);
        return device.error;
    }

    pb::ActivityPB progress(int type)
    {
        const auto reply = device.ask(api::PlayerInfo);
        for (const auto& one : reply.player().activity())
            if (one.type() == type) return one;
        return {};
    }

    // Seconds still missing for the next online gift. It is asked for as type 1 here, while the
    // claim for the same gift goes by type 7.
    int untilOnlineGift()
    {
        pb::ActivityInfoRequest request;
        request.set_type(1);
        return device.ask(api::ActivityInfo, request).value(0);
    }

    // Heard of every half minute, as in the city.
    void stay(int seconds)
    {
        // The last step takes what remains: 400 seconds make thirteen beats of 30 and one of 10.
        for (; seconds > 0; seconds -= 30) {
            now += std::min(seconds, 30);
            device.ask(api::BroadCast);
        }
    }

    std::int64_t now = 1'600'000'000; // a Sunday, 13 September 2020
    server::Server server{{.rules = std::shared_ptr<const Definitions>(&rules(), [](auto*) {}),
                           .clock = [this] { return now; },
                           .folder = {},
                           .passwordCost = 16}};
    Device device{server};
};

} // namespace

TEST_F(Activities, TheVipBoxWaitsFromTheDayOnWhichSomebodyBecomesVip)
{
    auto& me = join(player());
    EXPECT_THAT(progress(3).complete(), ElementsAre(0)) << "nothing waits for others";
    EXPECT_EQ(claim(3, 0), 9005);
    me.mutable_info()->set_vip(2);
    EXPECT_THAT(progress(3).complete(), ElementsAre(1));
    EXPECT_EQ(progress(3).value(), 2);
    EXPECT_EQ(claim(3, 2), 0);
    me.mutable_info()->set_vip(3);
    EXPECT_THAT(progress(3).complete(), ElementsAre(0)) << "a higher level opens no second box";
    now += day;
    EXPECT_THAT(progress(3).complete(), ElementsAre(1));
}

TEST_F(Activities, OnlineGiftsComeOneAfterTheOtherAndEachTakesItsTime)
{
    join(player());
    stay(400);
    EXPECT_EQ(claim(7, 300), 9005) << "the first comes first";
    EXPECT_EQ(claim(7, 30), 0);
    EXPECT_EQ(claim(7, 30), 9001);
    // 400 seconds have passed and the first gift needed 30, but the 370 left over do not count
    // towards the next.
    EXPECT_EQ(untilOnlineGift(), 300) << "the time counts anew";
    stay(290);
    EXPECT_EQ(claim(7, 300), 9005);
    stay(10);
    EXPECT_EQ(untilOnlineGift(), 0);
    EXPECT_EQ(claim(7, 300), 0);
    now += 5 * hour;
    EXPECT_EQ(untilOnlineGift(), 600) << "who was away was not online";
}

TEST_F(Activities, LaddersPayInTheirTimeAndAsOftenAsTheySay)
{
    auto& me = join(player());
    me.mutable_info()->set_accumulatedrecharge(1);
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
    // Elements in braces are evaluated from left to right, so the claims are made in this order.
    // Two payments allow two claims; three more payments make five, yet just one further claim is
    // paid.
    EXPECT_THAT((std::array{claim(13, 30), claim(13, 30), claim(13, 30)}), ElementsAre(0, 0, 9001));
    recharge(30, 3);
    EXPECT_EQ(claim(13, 30), 0);
    EXPECT_EQ(claim(13, 30), 9001) << "three times are all there is";

    // Five payments of 30 make 150, enough for the rungs 30 and 98 but not for 198.
    EXPECT_THAT((std::array{claim(11, 30), claim(11, 30), claim(11, 198)}),
                ElementsAre(0, 9001, 9005));
    now = 2'082'758'399 - 2 * day; // in the last days of 2035
    EXPECT_EQ(claim(11, 98), 0);
    now += 4 * day;
    // This rung was taken above, so 9004 instead of 9001 shows that the date is checked before
    // what was taken.
    EXPECT_EQ(claim(11, 98), 9004);
    EXPECT_EQ(claim(13, 30), 9004);
}

TEST_F(Activities, GiftsThatNobodyCanGrowUpToCountAsTaken)
{
    join(player().withLevel(50));
    EXPECT_THAT(progress(8).complete(), ElementsAre(1, 1, 1, 1, 1, 0, 0, 0, 0));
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
    // Without these words in the letter the search stops at the end of the text, the code comes
    // out empty and the last check fails.
    const auto at = std::ranges::search(text, std::string("兑换码 ")).end() - text.begin();
    code.set_cdkey(text.substr(static_cast<std::size_t>(at), 10));
    EXPECT_GT(device.ask(api::Cdkey, code).reward_list_size(), 0) << code.cdkey();
}
