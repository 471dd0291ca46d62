/*
 * Checks that whatever depends on the time of day follows the server's calendar, even if the
 * player's device is in another time zone or its clock is wrong. A rehearsal client and a server
 * run in one process on a single clock, from which the server's time is derived by taking off the
 * client's error. The test winds that clock to chosen server times and looks at the energy gift,
 * the ladders, a shop offer and the arena's daily fights.
 */
#include "engine/Label.hpp"
#include "game/App.hpp"
#include "game/activity/LadderPage.hpp"
#include "game/activity/UIFtuePool.hpp"
#include "game/arena/UIArenaSelection.hpp"
#include "game/player/GameData.hpp"
#include "game/scenes/LoginScene.hpp"
#include "game/shop/shopMessage.hpp"
#include "rehearsal/Client.hpp"
#include "rehearsal/Zone.hpp"
#include "rules/Activities.hpp"
#include "server/Time.hpp"

#include <gtest/gtest.h>

using namespace engine;

namespace {

constexpr int minute = 60, hour = 60 * minute;

// Where the player is, where the server stands, and how far the player's clock is ahead.
struct Setting
{
    const char* device;
    const char* server;
    int ahead;
};
// The signs are those of POSIX: CST-8 is eight hours ahead of UTC, PST8 eight behind. The last row
// has a clock that is twenty years ahead, 630,720,000 seconds, which still fits an int.
constexpr Setting settings[]{{"UTC0", "CST-8", 0},
                             {"CST-8", "PST8", hour},
                             {"PST8", "NPT-5:45", -hour},
                             {"UTC0", "UTC0", hour},
                             {"UTC0", "CST-8", 20 * 365 * 24 * hour}};

// A client and a server that agree on nothing but the moment.
struct Apart
{
    explicit Apart(const Setting& one) : setting(one), device(one.device)
    {
        client.clock().advance(one.ahead);
        there = &client.clock();
        client.enterCity(player().withLevel(30));
    }
    static std::shared_ptr<const Definitions> rules()
    {
        static const auto all = server::readRules(builtResources());
        return all;
    }
    // The server is built before the client and may ask for the time before there is a clock, so
    // it gets a fixed moment until the constructor has set the pointer.
    std::int64_t now() { return there ? there->seconds() - setting.ahead : 1'600'000'000; }

    // Until the server's clock shows this time.
    void passUntil(int hours, int minutes)
    {
        constexpr int day = 24 * hour;
        const Zone place(setting.server);
        const std::tm clock = server::localTime(now());
        const int time = (clock.tm_hour * 60 + clock.tm_min) * minute + clock.tm_sec;
        // Goes forward only, by less than a day. From 23:59:00 to 9:30 that is 34200 - 86340 +
        // 86400 = 34260 seconds, and nothing if the time is already right.
        client.clock().advance(((hours * 60 + minutes) * minute - time + day) % day);
    }
    void returnToCity()
    {
        client.loop().scenes.replace(createFirstScene());
        client.returnToCity();
    }

    const Setting& setting;
    const Zone device; // before the client
    ManualClock* there = nullptr;
    server::Server server{
        {.rules = rules(), .clock = [this] { return now(); }, .folder = {}, .passwordCost = 16}};
    Client client{{.server = &server, .zone = setting.server}};
};

} // namespace

class Zones : public testing::TestWithParam<std::size_t>
{};
INSTANTIATE_TEST_SUITE_P(, Zones, testing::Range<std::size_t>(0, std::size(settings)));

TEST_P(Zones, WhatGoesByTheDayGoesByTheServers)
{
    const Setting& setting = settings[GetParam()];
    SCOPED_TRACE(std::string(setting.device) + " to " + setting.server);
    Apart apart(setting);
    Client& client = apart.client;

    apart.passUntil(9, 30);
    apart.returnToCity();
    client.open<UIFtuePool>();
    client.player().mutable_info()->set_energy(0);
    client.tap("Button_get");
    client.pass(0.5);
    client.tap("btn_get");
    client.pass(0.5);
    EXPECT_NE(client.toast(), "不在活动时间内");
    EXPECT_GT(client.player().info().energy(), 0);

    for (const int ladder : {activity::recharged, activity::spent, activity::singleRecharge})
        EXPECT_TRUE(LadderPage::runs(ladder));

    // The last minute of an offer, and the first one after it.
    constexpr int ticket = 20001;
    // The end is set before the offer is built from the same entry, and is meant as a date in the
    // server's zone.
    define::Store& goods = app.GameData->store.get(ticket);
    goods.discount_end_time = define::Date{2020, 10, 1, 11, 59, 59};
    const shopMessage offer(ticket);
    for (const bool ended : {false, true}) {
        // One minute to either side of the end. The date is worked out anew in the server's zone,
        // so the offer is compared with a calendar and not with its own arithmetic.
        const std::int64_t moment = offer.endTime + (ended ? minute : -minute);
        const double passes = static_cast<double>(moment - apart.now());
        if (passes > 0) client.clock().advance(passes);
        apart.returnToCity();
        const Zone place(setting.server);
        const define::Date date = server::dateOf(server::localTime(apart.now()));
        EXPECT_EQ(date > *goods.discount_end_time, ended);
        EXPECT_EQ(offer.isNotInProtomation(), ended);
    }

    apart.passUntil(23, 59);
    apart.returnToCity();
    // Four of ten fights are used. The page stays open while 80 seconds carry the server past
    // midnight, so it must refresh the count by itself.
    client.player().mutable_arena()->set_fights(4);
    const auto& lobby = client.open<UIArenaSelection>();
    EXPECT_EQ(lobby.get<Label>("challengeCount").text(), "6/10");
    client.pass(80);
    EXPECT_EQ(lobby.get<Label>("challengeCount").text(), "10/10");
}
