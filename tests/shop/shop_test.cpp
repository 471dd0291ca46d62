/*
 * Tests the shop first by requests sent through PublicApi, then by taps on its pages, and finally
 * along the life of an order for a pack, from opening it to settling its receipt. With a Client, a
 * request goes to the rehearsal server, simulated time passes, and the app's player is compared
 * with the server's. The tests based on Services do without that server: they supply replies by
 * hand or move the clock themselves. Lists of goods share one place in the session, and unsettled
 * receipts lie in the local settings until the server has decided.
 */
#include "InAppPurchase.pb.h"
#include "Store.pb.h"
#include "engine/Label.hpp"
#include "engine/PageView.hpp"
#include "game/account/LocalConfig.hpp"
#include "game/account/Rewards.hpp"
#include "game/common/PublicApi.hpp"
#include "game/common/Purchase.hpp"
#include "game/guide/Guides.hpp"
#include "game/player/GameData.hpp"
#include "game/player/PlayerInfo.hpp"
#include "game/scenes/Opening.hpp"
#include "game/shop/RechargeRequests.hpp"
#include "game/shop/ShopRequests.hpp"
#include "game/shop/UIShopBuyWin.hpp"
#include "game/shop/UIShopMenu.hpp"
#include "game/shop/UiShopCategoryGoods.hpp"
#include "game/shop/diamondRecharge.hpp"
#include "game/shop/shopMain.hpp"
#include "rehearsal/Client.hpp"
#include "rules/Api.hpp"
#include "tests/Services.hpp"

#include <fmt/format.h>
#include <gmock/gmock.h>

#include <limits>

using ::testing::Contains;
using ::testing::Not;

namespace {

constexpr int ticket = 20001;
constexpr int firstVipGift = 70003;

const define::Store& goods(int id)
{
    return app.GameData->store.get(id);
}
// Holds the list that was asked for last, so asking for another shelf replaces these goods. Copy
// an entry that is needed beyond the next request.
const std::map<int, shopMessage>& shelf()
{
    return app.GameSession->getShopMain().getGoods();
}
std::size_t waitingReceipts()
{
    // A missing key counts as no receipt waiting.
    const auto& settings = app.LocalConfig->values();
    return settings.contains("ReSendProto") ? settings["ReSendProto"].size() : 0;
}

using Receipts = Services;

} // namespace

TEST(Shop, WhatIsBoughtIsPaidForAndOwnedOnBothSides)
{
    Client client(player().withLevel(40).withDiamonds(100'000));
    // Returns what was really spent, so 0 stands for a refused purchase. The total is sent along
    // as the buyer believes it to be, and both purses are compared each time, also after a
    // refusal.
    const auto buy = [&](const shopMessage& goods, int num, int price) {
        const int before = app.player().cash;
        PublicApi::sendToBuyGoods(goods.goods->id, num, num * price, {});
        client.pass(1);
        EXPECT_EQ(app.player().cash, client.player().info().cash());
        return before - app.player().cash;
    };
    PublicApi::sendShopItem({});
    client.pass(1);
    // A copy, because the shelf of equipment takes the place of this list further down.
    const shopMessage tickets = shelf().at(ticket);
    ASSERT_LT(tickets.price(), tickets.originPrice) << "they are on offer";
    // Three tickets at the original price do not match the total valid now, so the purchase is
    // refused although the player offers more.
    EXPECT_EQ(buy(tickets, 3, tickets.originPrice), 0) << "the price of another day";
    EXPECT_EQ(app.player().itemNum(ticket), 0);
    EXPECT_EQ(buy(tickets, 3, tickets.price()), 3 * tickets.price());
    EXPECT_EQ(app.player().itemNum(ticket), 3);

    PublicApi::sendShopEquip({});
    client.pass(1);
    EXPECT_THAT(shelf(), Not(Contains(testing::Key(ticket)))) << "another shelf";
    const shopMessage& weapon = shelf().begin()->second;
    EXPECT_GT(weapon.type, 0);
    ASSERT_TRUE(weapon.attributeDecription);
    const int owned = app.player().getEquipListNum();
    EXPECT_EQ(buy(weapon, 2, weapon.price()), 2 * weapon.price());
    // Each piece of equipment has its own entry in the list, so two weapons make it longer by two,
    // whereas tickets only raise a number.
    EXPECT_EQ(app.player().getEquipListNum(), owned + 2);
}

TEST(Rewards, AFullPurseStaysFull)
{
    constexpr int most = std::numeric_limits<int>::max();
    // The purse has room for 10 more diamonds and gets 100, while the coins are at the limit from
    // the start. A plain addition would overflow int in both cases.
    Client client(player().withDiamonds(most - 10).withCoins(most));
    PublicApi::addRewardData(Consts::RewardType::CASH, 0, 100);
    PublicApi::addRewardData(Consts::RewardType::COIN, 0, 100);
    EXPECT_EQ(app.player().cash, most);
    EXPECT_EQ(app.player().coin, most);
}

TEST(Rewards, EquipmentWhoseOwnIdIsMissingComesWithTheBag)
{
    Client client(player());
    constexpr int staff = 1102;
    server::Belongings belongings(client.server().rules, client.player());
    const int owned = app.player().getEquipListNum();
    for (int piece = 0; piece < 2; ++piece) {
        // The server's record gets the piece directly, and the client hears only of its kind and
        // number. The id of the single piece has to come from the bag the client then asks for.
        // Doing so twice before time passes checks that two open rewards still end in exactly two
        // pieces.
        belongings.give(Consts::RewardType::EQPT, staff, 1);
        PublicApi::addRewardData(Consts::RewardType::EQPT, staff, 1);
    }
    client.pass(1);
    EXPECT_EQ(app.player().getEquipListNum(), owned + 2);
}

// --- By taps

namespace {

struct Shopping : testing::Test
{
    Client client{player().withLevel(40).withDiamonds(100'000).withVip(2)};

    // Takes the sum spent since the start of the test, not the price of the last purchase.
    void expectSamePurse(int spent)
    {
        EXPECT_EQ(app.player().cash, 100'000 - spent);
        EXPECT_EQ(client.player().info().cash(), app.player().cash);
    }
    // The page of the carousel with these goods, brought into view.
    Widget& offer(UIShopMenu& menu, int goods)
    {
        // The parameter hides the function of the same name, hence the leading colons.
        const std::string& name = ::goods(goods).name;
        auto& pages = menu.get<PageView>("PageView");
        for (int i = 0; i < pages.count(); ++i)
            if (pages.item(i).get<Label>("goodsName").text() == name) {
                // The carousel turns by itself, so a page found earlier may be out of view by now.
                // Call offer() again before each tap.
                pages.setPage(i);
                client.pass(0.1);
                return pages.item(i);
            }
        // Throwing ends the test here, where a page returned by mistake would fail later with a
        // misleading message.
        throw Error(name + " is not on offer");
    }
};

} // namespace

TEST_F(Shopping, TheFirstPageSellsGoodsAndOneGiftOfEachKind)
{
    auto& menu = client.open<UIShopMenu>();
    client.tap(offer(menu, ticket).get("promotionBtn"));
    client.awaitScreen<UIShopBuyWin>();
    client.tap("plus");
    client.tap("buyBtn");
    client.pass(1);
    EXPECT_EQ(app.player().itemNum(ticket), 2);
    // The window begins with one piece and plus made it two, both at the reduced price.
    const int tickets = 2 * goods(ticket).cash_discount_price;
    expectSamePurse(tickets);

    auto& gift = offer(menu, firstVipGift);
    // A gift is bought by this tap alone, without the window that asks for a number.
    client.tap(gift.get("promotionBtn"));
    client.pass(1);
    EXPECT_EQ(client.toast(), "你购买了" + goods(firstVipGift).name);
    const int both = tickets + goods(firstVipGift).cash;
    expectSamePurse(both);
    client.pass(3); // other pages have passed by
    client.tap(offer(menu, firstVipGift).get("promotionBtn"));
    EXPECT_EQ(client.toast(), "您已经购买过一次了");
    expectSamePurse(both);
}

TEST_F(Shopping, EachShelfSellsAndLeadsBackToTheFirstPage)
{
    auto& menu = client.open<UIShopMenu>();
    int spent = 0;
    for (const char* const panel : {"equitPanel", "skillBookPanel", "itemPanel", "vipGoodsPanel"}) {
        SCOPED_TRACE(panel);
        client.tap(menu.get(panel));
        auto& shelf = client.awaitScreen<UiShopCategoryGoods>();
        // The shelf on the screen hides the function, so the colons reach the list behind it. The
        // price is read before buying, and the first entry is taken to be the goods in the first
        // panel.
        const int price = ::shelf().begin()->second.price();
        client.tap(shelf.get("itemPanel"));
        client.awaitScreen<UIShopBuyWin>();
        client.tap("buyBtn");
        client.pass(1);
        // Adds the price to the running sum and checks the purse against all shelves visited so
        // far.
        expectSamePurse(spent += price);
        client.tap(shelf.get("returnBtn"));
        client.pass(0.5);
        EXPECT_TRUE(menu.get("ShopMain").shown());
    }
    // A gift is there once, also where it is on offer and for who comes back.
    client.tap(offer(menu, firstVipGift).get("promotionBtn"));
    EXPECT_EQ(client.toast(), "您已经购买过一次了");
    client.tap(menu.get("vipGoodsPanel"));
    client.tap(client.awaitScreen<UiShopCategoryGoods>().get("itemPanel"));
    EXPECT_EQ(client.toast(), "您已经购买此商品了，不能继续购买");
}

TEST_F(Shopping, WhoeverThinksUntilAnOfferHasEndedSeesWhatItCostsNow)
{
    define::Store& row = app.GameData->store[ticket];
    // The offer is made to end 5 seconds from now, on the clock the client uses, so it is still
    // valid when the window opens.
    const engine::Date end = engine::Clock::date(client.loop().clock().seconds() + 5);
    row.discount_end_time =
        define::Date{end.year, end.month, end.day, end.hour, end.minute, end.second};
    openOver(*client.shown<Screen>(), make<UIShopBuyWin>(shopMessage(ticket)));
    auto& window = client.awaitScreen<UIShopBuyWin>();
    EXPECT_EQ(window.get<Label>("totalPrice").text(), std::to_string(row.cash_discount_price));
    // Seven seconds go 2 beyond the end of the offer. The window stays open, so it has to correct
    // its total without a tap.
    client.pass(7);
    EXPECT_EQ(window.get<Label>("totalPrice").text(), std::to_string(row.cash));
}

// The hole of the shop's guide is where the first goods stand.
TEST_F(Shopping, AnErrandForAShelfShowsThatOneAtOnce)
{
    auto& menu = client.open<UIShopMenu>({.page = {}, .target = Consts::ShopGoodsType::Item});
    auto& shelf = client.awaitScreen<UiShopCategoryGoods>();
    // The position is taken on the scene, where the guide cuts its hole. If a change of layout
    // moves the goods by more than 10, the guide has to move with them.
    const Rect first = placeOn(client.scene(), shelf.get("itemPanel"));
    EXPECT_NEAR(first.x, 72, 10);
    EXPECT_NEAR(first.y, 402, 10);
    EXPECT_FALSE(menu.get("ShopMain").shown());
    client.tap(shelf.get("returnBtn"));
    client.pass(0.5);
    EXPECT_TRUE(menu.get("ShopMain").shown());
}

TEST_F(Shopping, ARefusedListLeavesAnEmptyPage)
{
    // The refusals last until the value is set back to 0, so they meet both the first page and the
    // shelf.
    client.server().trouble.error = 1001;
    auto& menu = client.open<UIShopMenu>();
    EXPECT_EQ(menu.get<PageView>("PageView").count(), 0);
    // Without pages there is nothing to number, so the page mark is hidden.
    EXPECT_FALSE(menu.get("page_now").visible());
    client.tap(menu.get("itemPanel"));
    client.awaitScreen<UiShopCategoryGoods>();
    client.server().trouble.error = 0;
    client.tap("returnBtn");
    client.pass(0.5);
    EXPECT_TRUE(menu.get("ShopMain").shown());
}

TEST(Shop, OffersWhatSuitsThePlayer)
{
    // Each kind of player gets a client of its own, which ends with the lambda. The kinds are
    // therefore copied out of the shelf before it goes.
    const auto offered = [](const SamplePlayer& who) {
        Client client(who);
        PublicApi::sendShopMain({});
        client.pass(1);
        std::vector<int> kinds;
        for (const auto& [id, goods] : shelf()) {
            EXPECT_TRUE(goods.canBuy) << goods.goods->name;
            kinds.push_back(goods.goods->big_type);
        }
        return kinds;
    };
    namespace Shelf = Consts::ShopGoodsType;
    EXPECT_THAT(offered(player().withLevel(5)), testing::Each(Shelf::Item));
    const auto later = offered(player().withLevel(40).withVip(3));
    EXPECT_EQ(later.size(), 8u);
    EXPECT_THAT(later, Contains(Shelf::Equip));
    EXPECT_EQ(std::ranges::count(later, Shelf::VIPGift), 1);
}

TEST(Shop, NobodyPaysForWhatDoesNotFitIntoTheBag)
{
    // A stack ends at 999: 990 owned and 10 more would be 1000, so the server refuses the whole
    // purchase instead of selling 9. The window avoids this beforehand and cuts a wish for 50 down
    // to 9.
    Client client(player().withLevel(20).withDiamonds(1000).withItem(ticket, 990));
    const int price = goods(ticket).cash_discount_price;
    PublicApi::sendToBuyGoods(ticket, 10, 10 * price, {});
    client.pass(1);
    EXPECT_EQ(client.toast(), "道具背包已满。");
    EXPECT_EQ(client.player().info().cash(), 1000);
    openOver(*client.shown<Screen>(), make<UIShopBuyWin>(shopMessage(ticket)));
    client.awaitScreen<UIShopBuyWin>().setGoodsNum(50);
    EXPECT_EQ(client.get<Label>("count_label").text(), "9");
    EXPECT_EQ(client.get<Label>("totalPrice").text(), std::to_string(9 * price));
}

// --- Packs of diamonds

// Opens an order for the pack of this level.
static Purchase orderPack(Client& client, int level)
{
    // The list of packs must have arrived before one can be picked, and level is the position in
    // that list.
    PublicApi::sendToRechargeDiamond({});
    client.pass(1);
    const int pack = app.GameSession->getDiamondGoodsGoodsInfo().diamondGoodsList.at(level);
    Purchase order{"", std::to_string(pack), app.player().player_id};
    // The callback writes into the local order, so the reply has to come during the pass below,
    // before the function returns. Until then the sid is empty.
    const auto opened = [&order](const pb::ProductPurchaseResponse& reply) {
        order.sid = std::to_string(reply.sid());
    };
    PublicApi::sendToPurchaseDiamond(pack, static_cast<int>(app.GameData->iaps.get(pack).new_price),
                                     {engine::forever, opened});
    client.pass(1);
    return order;
}

TEST(Shop, APackThatWasPaidForArrivesWithAllThatIsInIt)
{
    Client client(player().withDiamonds(0));
    // The two packs hold different things, goods in the first and diamonds in the other, so the
    // sums after the loop tell them apart.
    for (const int level : {0, 3}) {
        const Purchase order = orderPack(client, level);
        std::vector<bool> heard;
        const auto validate = [&] {
            PublicApi::sendToPurchaseValidate(
                order, "paid",
                {engine::forever, [&heard](bool credited) { heard.push_back(credited); }});
        };
        validate();
        EXPECT_EQ(waitingReceipts(), 1u);
        // The same order is sent again before the first reply is in. Only one receipt may wait,
        // and only one of the two calls may hear that it was credited; which of them does is left
        // open.
        validate(); // as on the way to the city
        client.pass(1);
        EXPECT_EQ(waitingReceipts(), 0u);
        EXPECT_THAT(heard, testing::UnorderedElementsAre(true, false));
    }
    const int pack = app.GameSession->getDiamondGoodsGoodsInfo().diamondGoodsList.at(3);
    const define::Iap& large = app.GameData->iaps.get(pack);
    EXPECT_EQ(app.player().cash, large.original_amount + large.present_amount);
    EXPECT_EQ(app.player().itemNum(ticket), 5) << "from the small one, which holds no diamonds";
}

TEST(Shop, TheRecordsAreAskedForUntilTheyShowWhatWasPaidFor)
{
    Client client(player().withDiamonds(0));
    const Purchase order = orderPack(client, 3);
    pb::CommonResponse refusal;
    refusal.mutable_response()->set_result(0);
    refusal.mutable_response()->set_error(1001);
    // Counts the replies: the first, to the receipt, passes unchanged, and each later one is
    // replaced by a refusal. So the receipt is settled while the player's records cannot be read
    // yet.
    client.server().trouble.forge = [&, asked = 0](std::string& reply) mutable {
        if (++asked > 1) reply = refusal.SerializeAsString(); // the receipt itself is accepted
    };
    PublicApi::sendToPurchaseValidate(order, "paid");
    client.pass(5);
    // No receipt waits any more, yet the purse is still empty, so sending the receipt again cannot
    // be what fills it.
    EXPECT_EQ(waitingReceipts(), 0u);
    EXPECT_EQ(app.player().cash, 0);
    client.server().trouble.forge = {};
    // Nothing is called in between: the client has to go on asking by itself until the diamonds
    // show.
    client.pass(10);
    EXPECT_GT(app.player().cash, 0);
    EXPECT_EQ(app.player().cash, client.player().info().cash());
}

TEST(Shop, WhatWasPaidForWhileTheServerWasAwayArrivesWithTheNextVisitToTheCity)
{
    Client client(player().withDiamonds(0));
    app.canRecharge = true;
    const Purchase order = orderPack(client, 3);
    client.server().trouble.unreachable = true;
    PublicApi::sendToPurchaseValidate(order, "paid");
    client.pass(1);
    client.server().trouble.unreachable = false;
    // The failed request throws the player back to the login, but the receipt must outlast that.
    client.passUntilScene("MenuLogin");
    EXPECT_EQ(waitingReceipts(), 1u);

    client.tap("Button_login");
    client.returnToCity();
    client.pass(1);
    EXPECT_EQ(waitingReceipts(), 0u);
    EXPECT_GT(app.player().cash, 0);
    // The app is global, so the flag is put back for the tests that follow.
    app.canRecharge = false;
}

// Goes through the replies a receipt can meet and tells those that settle it from those that do
// not. A reply that cannot be read, or error 1001, keeps the receipt for another try; an agreement
// or error 5024 removes it.
TEST_F(Receipts, WaitUntilTheServerHasDecidedForThePlayerWhoPaid)
{
    const auto decision = [](int result, int error) {
        pb::CommonResponse reply;
        reply.mutable_response()->set_result(result);
        reply.mutable_response()->set_error(error);
        return reply.SerializeAsString();
    };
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
    // The reply is captured by reference, so each round changes it by assigning to the variable.
    server_ = [&](const std::string&, const std::string&) { return Reply{.body = answer}; };
    app.canRecharge = true;
    for (const auto& one : cases) {
        answer = one.answer;
        // The store takes its time: another role plays by then.
        app.GameSession->getPlayerInfo().player_id = 2;
        // Cleared in each round, so that the check below sees only requests made for the wrong
        // player.
        asked_.clear();
        std::vector<bool> heard;
        // The first case leaves its receipt behind and the second sends the same order again. One
        // waiting receipt is still expected, so the same order must not be stored twice.
        PublicApi::sendToPurchaseValidate(
            {"7", "3", 1}, "paid",
            {engine::forever, [&heard](bool credited) { heard.push_back(credited); }});
        EXPECT_THAT(heard, testing::ElementsAre(false));
        app.LocalConfig->re_send_proto();
        pass(0.5);
        EXPECT_THAT(asked_, testing::IsEmpty()) << "it is another player's";
        app.GameSession->getPlayerInfo().player_id = 1;
        // Now the payer plays, so the same call does send the receipt, and the reply decides
        // whether it stays.
        app.LocalConfig->re_send_proto();
        pass(0.5);
        EXPECT_EQ(waitingReceipts(), one.waiting) << one.what;
    }
    app.canRecharge = false;
}

using Offers = Services;

TEST_F(Offers, HoldFromTheirFirstSecondToTheirLast)
{
    // The row is changed in the game data itself, and goods.price() has to follow it and the clock
    // at each call.
    define::Store& row = app.GameData->store[ticket];
    row.discount_start_time = define::Date{2035, 3, 1, 10};
    row.discount_end_time = define::Date{2035, 3, 1, 12, 30};
    const shopMessage goods(ticket);
    const std::int64_t start = engine::Clock::time({2035, 3, 1, 10});
    // Seconds count from the start, and from 10:00 to 12:30 there are 9000. Second 9000 still
    // belongs to the offer though no time is left, and 9001 does not. With a single second left,
    // at 8999, the text still says one minute.
    const struct
    {
        std::int64_t second;
        bool cheaper;
        const char* left;
    } cases[] = {{-1, false, "2小时30分钟"},     {0, true, "2小时30分钟"},
                 {8940, true, "1分钟"},          {8999, true, "1分钟"},
                 {9000, true, "0天0小时0分0秒"}, {9001, false, "0天0小时0分0秒"}};
    for (const auto& one : cases) {
        // The clock moves by differences, so the cases stand in rising order and each step goes
        // forward.
        clock_.advance(static_cast<double>(start + one.second) - clock_.now());
        EXPECT_EQ(goods.price(), one.cheaper ? row.cash_discount_price : row.cash) << one.second;
        EXPECT_EQ(shopMessage::translateTimesampToTime(goods.remainingTime()), one.left);
    }
    // 90061 seconds are one day, one hour, one minute and one second; once there are days, only
    // days and hours are told.
    EXPECT_EQ(shopMessage::translateTimesampToTime(90'061), "1天1小时");
}
