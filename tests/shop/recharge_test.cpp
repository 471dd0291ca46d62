/*
 * Checks that what was paid for in real money is credited exactly once, whatever happens to the
 * connection, to the store's timing or to who is logged in. A receipt without a decision lies in
 * the local settings under ReSendProto and is sent again when its payer returns to the city; the
 * tests count these entries and compare both purses. BreakingRoad puts real HTTP between client
 * and server and cuts it at a chosen point, while SlowStore holds receipts back until the test
 * hands them out. The remaining tests follow what the pages show and what the channels' services
 * are told.
 */
#include "engine/Button.hpp"
#include "engine/Label.hpp"
#include "game/App.hpp"
#include "game/account/LocalConfig.hpp"
#include "game/common/AccountUserDefaults.hpp"
#include "game/player/PlayerInfo.hpp"
#include "game/scenes/LoginScene.hpp"
#include "game/shop/UIShopRachargeDiamond.hpp"
#include "game/shop/UIVip.hpp"
#include "mox/RechargeDiamondLayer.hpp"
#include "rehearsal/Client.hpp"
#include "rules/Api.hpp"

#include <fmt/format.h>
#include <gtest/gtest.h>
#include <httplib.h>

#include <algorithm>
#include <ctime>
#include <mutex>
#include <thread>

namespace {

// The game server behind real connections, of which one breaks off on request.
class BreakingRoad
{
public:
    // The difference is what the server knows: with beforeTheServer it has not seen the request,
    // while with the other two it has already acted and only the answer is lost. Repeating the
    // request must come out right in both situations.
    enum class Break
    {
        never,
        beforeTheServer,
        beforeTheAnswer,
        withinTheAnswer
    };

    explicit BreakingRoad(server::Server& server) : server_(server)
    {
        http_.set_keep_alive_max_count(1); // as the real one
        http_.Post(".*", [this](const auto& request, auto& response) { carry(request, response); });
        // The system picks a free port, and binding before the thread starts makes url() valid at
        // once. The wait below keeps requests and stop() from coming before the server is running.
        port_ = http_.bind_to_any_port("127.0.0.1");
        thread_ = std::thread([this] { http_.listen_after_bind(); });
        while (!http_.is_running()) std::this_thread::sleep_for(std::chrono::milliseconds(1));
    }
    ~BreakingRoad()
    {
        // Stopping makes listen_after_bind return, without which join would wait forever.
        http_.stop();
        thread_.join();
    }

    std::string url() const { return "http://127.0.0.1:" + std::to_string(port_); }
    // Arms a single break for the next request to this path. A second call replaces a break that
    // has not happened yet.
    void breakNext(const api::Operation& operation, Break where)
    {
        const std::lock_guard lock(mutex_);
        path_ = operation.path;
        where_ = where;
    }

private:
    Break fateOf(const std::string& path)
    {
        const std::lock_guard lock(mutex_);
        // The exchange disarms the break as it is handed out, so the client's repeated request
        // gets through.
        return path == path_ ? std::exchange(where_, Break::never) : Break::never;
    }

    void carry(const httplib::Request& request, httplib::Response& response)
    {
        const Break fate = fateOf(request.path);
        // A request that never reaches the server still needs a body whose length can be
        // announced, and this text serves for it.
        std::string answer = "nothing";
        if (fate != Break::beforeTheServer)
            answer = server_.handle(request.path, request.body).body;
        constexpr auto type = "application/octet-stream";
        if (fate == Break::never) return response.set_content(answer, type);
        const std::size_t arrives = fate == Break::withinTheAnswer ? answer.size() / 2 : 0;
        // The full length is announced but less is sent, which the client sees as a broken
        // connection. Of 100 bytes cut within the answer, 50 are written at offset 0; the next
        // call comes with offset 50 and returns false, which ends the connection. With nothing to
        // arrive the first call already fails. The answer is captured by copy because the provider
        // runs after this method has returned.
        response.set_content_provider(
            answer.size(), type, [answer, arrives](std::size_t offset, std::size_t, auto& sink) {
                return offset < arrives && sink.write(answer.data(), arrives);
            });
    }

    server::Server& server_;
    httplib::Server http_;
    std::thread thread_;
    int port_ = 0;
    // Guards path_ and where_, which the test's thread sets and the HTTP server's threads read.
    std::mutex mutex_;
    std::string path_;
    Break where_ = Break::never;
};

std::size_t waitingReceipts()
{
    // A missing key means that no receipt waits, so it is looked for before it is read.
    const auto& settings = app.LocalConfig->values();
    return settings.contains("ReSendProto") ? settings["ReSendProto"].size() : 0;
}

long reportedPayments(Client& client)
{
    // Counts each report, so a payment told twice shows as one too many.
    return std::ranges::count(client.device().data.told, "setPayment", &RecordingRData::Told::what);
}

// A store that takes its time: the test says when the first who waits has paid.
struct SlowStore : engine::Store
{
    std::vector<engine::Then<const std::string&>> waiting;
    int asked = 0;

    void buy(const std::string&, engine::Then<const std::string&> receipt) override
    {
        ++asked;
        // The callback is kept instead of called, so the purchase stays open until answer().
        waiting.push_back(std::move(receipt));
    }
    void answer(const std::string& paper)
    {
        // Answers in the order of asking, and needs at least one buyer waiting. The entry leaves
        // the list before it is called, so a purchase started by the callback meets a list that is
        // already in order.
        const auto first = waiting.front();
        waiting.erase(waiting.begin());
        first(paper);
    }
    // Has to be called before the purchase it should delay. The device owns the store, so the
    // reference lasts as long as the store stays installed.
    static SlowStore& in(Client& client)
    {
        auto store = std::make_unique<SlowStore>();
        SlowStore& installed = *store;
        client.device().Store = std::move(store);
        return installed;
    }
};

// Taps the pack in a slot, and agrees to its price.
void buyPack(Client& client, int slot)
{
    auto& screen = client.open<UIShopRachargeDiamond>();
    client.tap(screen.get("part" + std::to_string(slot)));
    client.tap("buy");
}

constexpr int ticket = 20001;
constexpr int slot = 3, diamonds = 6800 + 1000; // for 68 yuan

struct Recharging : testing::Test
{
    // The body runs after the member client has been built, so the client's start cannot overwrite
    // the flag.
    Recharging() { app.canRecharge = true; }
    Client client{player().withDiamonds(0)};
};

} // namespace

// Four operations with three breaks each make twelve rounds. The three that break the order itself
// cost nothing, so nine payments remain, and the purse ends at 9 * 7800 = 70200 diamonds.
TEST(RechargingOverHttp, IsPaidAndCreditedOnceWhereverTheConnectionBreaks)
{
    using Break = BreakingRoad::Break;
    server::Server server({.rules = server::readRules(builtResources()),
                           .clock = [] { return engine::ManualClock().seconds(); },
                           .folder = {},
                           .passwordCost = 16});
    BreakingRoad road(server);
    Client client({.server = &server, .url = road.url()});
    client.enterCity(player().withDiamonds(0));
    app.canRecharge = true;
    client.device().store.receipt = "paid";

    std::size_t paid = 0;
    for (const api::Operation* const operation : std::initializer_list<const api::Operation*>{
             &api::PurchaseDiamond, &api::PurchaseValidate, &api::PlayerBagInfo, &api::PlayerInfo})
        for (const Break where :
             {Break::beforeTheServer, Break::beforeTheAnswer, Break::withinTheAnswer}) {
            SCOPED_TRACE(fmt::format("{} {}", operation->name, static_cast<int>(where)));
            auto& screen = client.open<UIShopRachargeDiamond>();
            client.tap(screen.get("part" + std::to_string(slot)));
            // Armed only after the page has opened, so that a request made by opening it cannot
            // use up the break.
            road.breakNext(*operation, where);
            client.tap("buy");
            // Each of these breaks leads back to the login, and the return to the city settles the
            // receipt if one was kept.
            client.passUntilScene("MenuLogin");
            client.tap("Button_login");
            client.returnToCity();
            client.passUntil([] { return waitingReceipts() == 0; });
            client.pass(1);

            // Without an order nobody pays.
            if (operation != &api::PurchaseDiamond) ++paid;
            EXPECT_EQ(client.device().store.bought.size(), paid);
            EXPECT_EQ(client.player().info().cash(), static_cast<int>(paid) * diamonds);
            EXPECT_EQ(app.player().cash, client.player().info().cash());
            EXPECT_EQ(reportedPayments(client), static_cast<long>(paid));
        }
}

TEST_F(Recharging, AReceiptThatComesForSomebodyElseWaitsForWhoHasPaid)
{
    auto& store = SlowStore::in(client);
    buyPack(client, slot);
    client.pass(1);
    ASSERT_EQ(store.asked, 1);
    const std::int64_t payer = app.player().player_id;

    client.enterCity(player().withDiamonds(0));
    app.canRecharge = true;
    ASSERT_NE(app.player().player_id, payer);
    // The receipt arrives while another player is in the city: it has to be kept, and must not be
    // credited to the one who happens to play.
    store.answer("paid");
    client.pass(1);
    EXPECT_EQ(waitingReceipts(), 1u);
    EXPECT_EQ(app.player().cash, 0);

    // Makes the payer's account the one to log in with and starts again from the first scene.
    // Nothing else is done for the receipt: the login alone must settle it.
    AccountUserDefaults::setAccount(SamplePlayer::account, SamplePlayer::password);
    client.loop().scenes.replace(createFirstScene());
    client.returnToCity();
    client.pass(1);
    EXPECT_EQ(app.player().player_id, payer);
    EXPECT_EQ(waitingReceipts(), 0u);
    EXPECT_EQ(app.player().cash, diamonds);
    EXPECT_EQ(client.player().info().cash(), diamonds);
}

// The store is slow, and the player buys something else meanwhile.
TEST_F(Recharging, TheStoreIsAskedOnceForEachChoiceAndTwoOrdersAreNeverMixedUp)
{
    auto& store = SlowStore::in(client);
    buyPack(client, slot);
    client.pass(0.5);
    client.tap("buy");
    client.pass(0.5);
    EXPECT_EQ(store.asked, 1) << "the store has been asked already";
    // Closing the layer does not withdraw the first order, whose callback still stands at the
    // front of the store's list.
    client.tap(client.get<RechargeDiamondLayer>("purchase").get("close"));
    client.tap("part7"); // goods for one yuan
    client.tap("buy");
    client.pass(0.5);
    ASSERT_EQ(store.asked, 2);

    // The two packs give different things, diamonds and tickets, so an order credited with the
    // other's receipt would show at once.
    store.answer("first");
    client.pass(1);
    EXPECT_EQ(app.player().cash, diamonds);
    EXPECT_EQ(app.player().itemNum(ticket), 0);
    store.answer("second");
    client.pass(1);
    EXPECT_EQ(app.player().cash, diamonds);
    EXPECT_EQ(app.player().itemNum(ticket), 5);
    EXPECT_FALSE(client.get("buy").shown());
    client.tap("part7");
    EXPECT_EQ(client.toast(), "您已购买一元礼包，不可以重复购买！");
}

TEST_F(Recharging, WhatAPackMakesOfThePlayerIsSeenAtOnce)
{
    client.device().store.receipt = "paid";
    auto& screen = client.open<UIShopRachargeDiamond>();
    // Looks at the page that is already open, so the bonus sign has to vanish there without the
    // page being opened again.
    const auto bonus = [&screen] { return screen.get("img_zs_bg_1").visible(); };
    EXPECT_EQ(screen.get<Label>("vipLevel").text(), "0");
    EXPECT_TRUE(bonus()) << "the first purchase counts twice";
    client.tap(screen.get("part1"));
    client.tap("buy");
    client.pass(1);
    EXPECT_EQ(app.player().cash, 1200);
    EXPECT_EQ(screen.get<Label>("vipLevel").text(), "1");
    EXPECT_FALSE(bonus());
    client.tap(screen.get("vipBtn"));
    client.awaitScreen<UIVip>();
    client.tap("btn_czh");
    auto& again = client.awaitScreen<UIShopRachargeDiamond>();
    client.tap(again.get("vipBtn"));
    client.pass(0.5);
    EXPECT_TRUE(client.shown<UIVip>()) << "the same one again";
    client.tap("btn_czh");
    // This way leads to the shop, which opens at level 5, so the player gets the toast and stays
    // in the city.
    client.tap(client.awaitScreen<UIShopRachargeDiamond>().get("rechargeBtn"));
    client.pass(0.5);
    EXPECT_FALSE(client.shown<UIVip>()) << "closing goes down to the city";
    EXPECT_EQ(client.toast(), "5级可解锁商城，请亲再努力一下呦");
}

TEST_F(Recharging, ALateReceiptIsSeenOnThePageOfLevelsToo)
{
    auto& store = SlowStore::in(client);
    buyPack(client, slot);
    client.pass(0.5);
    client.tap(client.get<RechargeDiamondLayer>("purchase").get("close"));
    client.tap("vipBtn");
    auto& levels = client.awaitScreen<UIVip>();
    EXPECT_EQ(levels.get<Label>("now_vip").text(), "0");
    // The page of levels is already open, so its labels must follow the receipt by themselves.
    store.answer("paid");
    client.pass(1);
    EXPECT_EQ(levels.get<Label>("now_vip").text(), std::to_string(app.player().vip));
    EXPECT_EQ(levels.get<Label>("now_money").text(), "68");
}

// Distribution channels are paid by themselves, and the diamonds come by mail.
TEST_F(Recharging, EachChannelHearsWhatItsServiceWants)
{
    const std::string me = std::to_string(app.player().player_id), name = app.player().nickname;
    const struct
    {
        Consts::PlatformType::Value platform;
        const char* service;
        std::vector<std::string> values;
    } cases[]{
        {Consts::PlatformType::Kesh,
         "rechargeKesh",
         {SamplePlayer::account, "1", "68", name, me, "4", "1", me, ""}},
        {Consts::PlatformType::Tumo,
         "rechargeTumo",
         {"2", "68", "4", "一筐钻石", "1", "1", me, name, "1", "", ""}},
        {Consts::PlatformType::Rilv, "rechargeRilv", {"4", "一筐钻石", "1", "6800", "3&" + me}},
    };
    for (const auto& one : cases) {
        SCOPED_TRACE(one.service);
        // Set before the purchase, because the platform decides which service is told.
        app.PlatformType = one.platform;
        buyPack(client, slot);
        client.pass(0.5);
        const auto* const told = client.device().data.last(one.service);
        ASSERT_TRUE(told);
        EXPECT_EQ(told->values, one.values);
        client.tap(client.shown<UIShopRachargeDiamond>()->get("exitBtn")); // closes the tip
        client.tap(client.shown<UIShopRachargeDiamond>()->get("exitBtn"));
        client.pass(0.5);
    }
    // With a channel the device's own store must not be asked, or the player would pay twice.
    EXPECT_TRUE(client.device().store.bought.empty());
}
