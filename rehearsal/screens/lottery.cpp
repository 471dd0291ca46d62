/*
 * Shows the lottery before a draw, after one, and with chosen prizes. Each path enters the city
 * with a sample player, opens UILottery and taps the buttons of one of its pools, so the draws run
 * through the real screen.
 */
#include "game/lottery/UILottery.hpp"
#include "rehearsal/Prizes.hpp"
#include "rehearsal/screens/Features.hpp"
#include "rehearsal/screens/Showing.hpp"

std::vector<ScreenPath> lotteryScreens()
{
    // What the player owns differs from path to path: coins and twelve of item 20001 for the plain
    // view, but only diamonds for the paid draw after the free one.
    return {
        {"UILottery",
         [](Client& client) {
             client.enterCity(player().withLevel(5).withItem(20001, 12).withCoins(30000));
             client.open<UILottery>();
         }},
        {"UILotteryResult",
         [](Client& client) {
             client.enterCity(player().withLevel(5).withItem(20001, 12));
             auto& screen = client.open<UILottery>();
             client.tap(screen.get("cash_lottery").get("btn_lottery_free"));
         }},
        {"UILotteryTickets",
         [](Client& client) {
             client.enterCity(player().withLevel(5).withDiamonds(100));
             auto& screen = client.open<UILottery>();
             auto& pool = screen.get("cash_lottery");
             client.tap(pool.get("btn_lottery_free"));
             // The first prize needs time to be shown before the button for the next award is
             // tapped, and the pool needs a second to return before its paid button is.
             client.pass(3);
             client.tap(screen.get("Button_next_award"));
             client.pass(1);
             client.tap(pool.get("btn_lottery"));
         }},
        {"UILotterySoul",
         [](Client& client) {
             client.enterCity(player());
             // The prize is fixed after entering the city and before the tap that draws, so the
             // draw can only bring this item.
             winAlways(client, {{pb::DefineItemPB::TYPE_ITEM, 100016}});
             client.tap(client.open<UILottery>().get("coin_lottery").get("btn_lottery_free"));
         }},
        {"UILotteryHero",
         [](Client& client) {
             client.enterCity(player().withLevel(5));
             // The same arrangement with a card instead of an item.
             winAlways(client, {{pb::DefineItemPB::TYPE_CARD, 31028}});
             client.tap(client.open<UILottery>().get("coin_lottery").get("btn_lottery_free"));
         }},
    };
}
