/*
 * Buys and pays through the game's own PublicApi and compares what the client believes with what
 * the server holds. A request is sent, client.pass() gives the answer time to arrive, and the
 * result is read from the global app; a check before the pass sees the state without an answer.
 * The first four tests run a whole Client, while the last two use the Services fixture and set the
 * server's answer or the clock themselves.
 */
#include "InAppPurchase.pb.h"
#include "Services.hpp"
#include "Store.pb.h"
#include "game/account/Rewards.hpp"
#include "game/common/LocalConfig.hpp"
#include "game/common/PublicApi.hpp"
#include "game/player/GameData.hpp"
#include "game/player/PlayerInfo.hpp"
#include "game/shop/RechargeRequests.hpp"
#include "game/shop/ShopRequests.hpp"
#include "game/shop/diamondRecharge.hpp"
#include "game/shop/shopMain.hpp"
#include "rehearsal/Client.hpp"
#include "rules/Api.hpp"

#include <gmock/gmock.h>

using ::testing::Contains;
using ::testing::Key;
using ::testing::Not;

namespace {

constexpr int ticket = 20001;

const PlayerInfo& me()
{
    return app.GameSession->getPlayerInfo();
}
const std::map<int, shopMessage>& shelf()
{
    return app.GameSession->getShopMain().getGoods();
}
// Receipts that are still undecided lie in the local settings. As long as the key doesn't exist,
// the count is 0.
std::size_t waitingReceipts()
{
    const auto& settings = app.LocalConfig->values();
    return settings.contains("ReSendProto") ? settings["ReSendProto"].size() : 0;
}

using Receipts = Services;

} // namespace

TEST(Shop, WhatIsBoughtIsPaidForAndOwnedOnBothSides)
{
    Client client(player().withLevel(40).withDiamonds(100'000));
    // Returns what the purchase has cost, 0 if it was refused. The server gets the whole sum, not
    // the price of one: 3 pieces at 20 would be sent as 60. The client's cash is compared with the
    // server's in either case.
    const auto buy = [&](const shopMessage& goods, int num, int price) {
        const int before = me().cash;
        PublicApi::sendToBuyGoods(goods.goods->id, num, num * price, {});
        client.pass(1);
        EXPECT_EQ(me().cash, client.player().info().cash());
        return before - me().cash;
    };
    PublicApi::sendShopItem({});
    client.pass(1);
    const shopMessage tickets = shelf().at(ticket);
    // Without a running discount both prices would be equal and the refusal below would prove
    // nothing, so the test stops here.
    ASSERT_LT(tickets.price(), tickets.originPrice) << "they are on offer";
    EXPECT_EQ(buy(tickets, 3, tickets.originPrice), 0) << "the price of another day";
    EXPECT_EQ(me().itemNum(ticket), 0);
    EXPECT_EQ(buy(tickets, 3, tickets.price()), 3 * tickets.price());
    EXPECT_EQ(me().itemNum(ticket), 3);

    PublicApi::sendShopEquip({});
    client.pass(1);
    EXPECT_THAT(shelf(), Not(Contains(Key(ticket)))) << "another shelf";
    const shopMessage& weapon = shelf().begin()->second;
    EXPECT_GT(weapon.type, 0);
    ASSERT_TRUE(weapon.attributeDecription);
    const int owned = me().getEquipListNum();
    EXPECT_EQ(buy(weapon, 2, weapon.price()), 2 * weapon.price());
    EXPECT_EQ(me().getEquipListNum(), owned + 2);
}

TEST(Rewards, EquipmentWhoseOwnIdIsMissingComesWithTheBag)
{
    Client client(player());
    constexpr int staff = 1102;
    server::Belongings belongings(client.server().rules, client.player());
    const int owned = me().getEquipListNum();
    // The server books a piece first, then the client is told of it without an id for that piece.
    // Exactly 2 more are expected, so none may get lost or be counted twice.
    for (int piece = 0; piece < 2; ++piece) {
        belongings.give(Consts::RewardType::EQPT, staff, 1);
        PublicApi::addRewardData(Consts::RewardType::EQPT, staff, 1);
    }
    client.pass(1);
    EXPECT_EQ(me().getEquipListNum(), owned + 2);
}

TEST(Shop, APackThatWasPaidForArrivesWithAllThatIsInIt)
{
    Client client(player().withDiamonds(0));
    PublicApi::sendToRechargeDiamond({});
    client.pass(1);
    // The large pack comes last, because IAP_Racharge still names it after the loop and the final
    // sum is taken from it.
    for (const int level : {0, 3}) {
        const int pack = app.GameSession->getDiamondGoodsGoodsInfo().diamondGoodsList.at(level);
        const double price = app.GameData->iaps.get(pack).new_price;
        PublicApi::sendToPurchaseDiamond(pack, static_cast<int>(price), {});
        client.pass(1);
        ASSERT_TRUE(app.IAP_Racharge);
        PublicApi::sendToPurchaseValidate(*app.IAP_Racharge, "paid");
        // The receipt is stored as soon as it is handed in; the answer that removes it comes with
        // the pass below.
        EXPECT_EQ(waitingReceipts(), 1u);
        client.pass(1);
        EXPECT_EQ(waitingReceipts(), 0u);
    }
    const define::Iap& large = app.GameData->iaps.get(app.IAP_Racharge->id);
    EXPECT_EQ(me().cash, large.original_amount + large.present_amount);
    EXPECT_EQ(me().itemNum(ticket), 5) << "from the small one, which holds no diamonds";
}

TEST(Shop, WhatWasPaidForWhileTheServerWasAwayArrivesWithTheNextVisitToTheCity)
{
    Client client(player().withDiamonds(0));
    app.canRecharge = true;
    PublicApi::sendToRechargeDiamond({});
    client.pass(1);
    const int pack = app.GameSession->getDiamondGoodsGoodsInfo().diamondGoodsList.at(3);
    const double price = app.GameData->iaps.get(pack).new_price;
    PublicApi::sendToPurchaseDiamond(pack, static_cast<int>(price), {});
    client.pass(1);
    client.server().trouble.unreachable = true;
    PublicApi::sendToPurchaseValidate(*app.IAP_Racharge, "paid");
    client.pass(1);
    // The server is back before the login menu appears, and still the receipt waits: being
    // reachable again isn't enough to settle it.
    client.server().trouble.unreachable = false;
    client.passUntilScene("MenuLogin");
    EXPECT_EQ(waitingReceipts(), 1u);

    client.tap("Button_login");
    client.returnToCity();
    client.pass(1);
    EXPECT_EQ(waitingReceipts(), 0u);
    EXPECT_GT(me().cash, 0);
    app.canRecharge = false;
}

TEST_F(Receipts, WaitUntilTheServerHasDecidedForThePlayerWhoPaid)
{
    const auto decision = [](int result, int error) {
        pb::CommonResponse reply;
        reply.mutable_response()->set_result(result);
        reply.mutable_response()->set_error(error);
        return reply.SerializeAsString();
    };
    // The last value is the count after the right player's retry. An answer that can't be parsed
    // and the error 1001 leave the receipt for later, while an agreement and the error 5024 both
    // end it.
    const struct
    {
        const char* what;
        std::string answer;
        std::size_t waiting;
    } cases[] = {{"a page of the hotel's network", "<html>Welcome</html>", 1},
                 {"the server's own failure", decision(0, 1001), 1},
                 {"agreed", decision(1, 0), 0},
                 {"refused for good", decision(0, 5024), 0}};
    std::string answer;
    server_ = [&](const std::string&, const std::string&) { return Reply{.body = answer}; };
    app.canRecharge = true;
    for (const auto& one : cases) {
        answer = one.answer;
        // The store takes its time: another role plays by then.
        app.GameSession->getPlayerInfo().player_id = 2;
        asked_.clear();
        std::vector<bool> heard;
        // The 1 in the purchase is the player_id that is set again below. While 2 is playing, the
        // callback hears false at once, before any time has passed.
        PublicApi::sendToPurchaseValidate(
            {"7", "3", 1}, "paid",
            {engine::forever, [&heard](bool credited) { heard.push_back(credited); }});
        EXPECT_THAT(heard, testing::ElementsAre(false));
        app.LocalConfig->re_send_proto();
        pass(0.5);
        EXPECT_THAT(asked_, testing::IsEmpty()) << "it is another player's";
        app.GameSession->getPlayerInfo().player_id = 1;
        app.LocalConfig->re_send_proto();
        pass(0.5);
        // The first round leaves its receipt behind and the second hands in the same purchase, yet
        // 1 is expected again: a purchase is kept once, not once per attempt.
        EXPECT_EQ(waitingReceipts(), one.waiting) << one.what;
    }
    app.canRecharge = false;
}

using Offers = Services;

TEST_F(Offers, HoldFromTheirFirstSecondToTheirLast)
{
    define::Store& row = app.GameData->store[ticket];
    row.discount_start_time = "2035-03-01 10:00:00";
    row.discount_end_time = "2035-03-01 12:30"; // the second may be missing
    const shopMessage goods(ticket);
    const std::int64_t start = engine::Clock::time({2035, 3, 1, 10});
    // The offer runs from 10:00 to 12:30, which is 9000 seconds, both ends included. At 8999 one
    // second is left and shown as a minute; at 9000 nothing is left, but the lower price still
    // holds; at 9001 it is over.
    const struct
    {
        std::int64_t second;
        bool cheaper;
        const char* left;
    } cases[] = {{-1, false, "2小时30分钟"},     {0, true, "2小时30分钟"},
                 {8940, true, "1分钟"},          {8999, true, "1分钟"},
                 {9000, true, "0天0小时0分0秒"}, {9001, false, "0天0小时0分0秒"}};
    for (const auto& one : cases) {
        // advance() takes a span and not a moment, hence the subtraction. The rows ascend, so time
        // doesn't have to run backwards between them.
        clock_.advance(static_cast<double>(start + one.second) - clock_.now());
        EXPECT_EQ(goods.price(), one.cheaper ? row.cash_discount_price : row.cash) << one.second;
        EXPECT_EQ(shopMessage::translateTimesampToTime(goods.remainingTime()), one.left);
    }
    // This is 1 day, 1 hour, 1 minute and 1 second, of which the two largest units are shown.
    EXPECT_EQ(shopMessage::translateTimesampToTime(90'061), "1天1小时");
}
