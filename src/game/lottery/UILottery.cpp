/*
 * Joins the two pools, the requests to the server and the panel of results. A pool reports what
 * the player wants through draw(); the prizes of the answer go to the result panel, and refresh()
 * then fetches the terms again and updates both pools. _Enter() only reads the stored terms, so
 * they have to be there before it runs.
 */
#include "game/lottery/UILottery.hpp"

#include "Lottery.pb.h"
#include "engine/Button.hpp"
#include "game/App.hpp"
#include "game/account/PlayerRequests.hpp"
#include "game/common/PublicApi.hpp"
#include "game/guide/Guides.hpp"
#include "game/lottery/LotteryRequests.hpp"
#include "game/player/Lottery.hpp"
#include "game/shop/UIShopFastBuy.hpp"

#include <fmt/format.h>

UILottery::UILottery()
    : Screen("UILottery.ExportJson"),
      coins_(
          *this, "coin_lottery", true, [this](bool coins, int n) { draw(coins, n); },
          [this](Then<bool> answered) { refresh(answered); }),
      tickets_(
          *this, "cash_lottery", false, [this](bool coins, int n) { draw(coins, n); },
          [this](Then<bool> answered) { refresh(answered); }),
      result_(get<Widget>("show_jieguo"))
{
    get<Button>("close").onTap([this] {
        TOGUIDEBYTOUCH(GuidePhase::tapped);
        exitAll();
    });
}

void UILottery::_Enter()
{
    coins_.update();
    tickets_.update();
    if (app.GameSession->getLottery().is_free_coin != 1) setLotteryNextId();
}

void UILottery::exit()
{
    PublicApi::Send_Player_Info_Player();
    Screen::exit();
}

void UILottery::refresh(const Then<bool>& answered)
{
    // One request at a time: both countdowns may end together, and whoever comes second gets a no
    // at once.
    if (std::exchange(asking_, true)) return answered(false);
    PublicApi::Send_Quest_Lottery({this, [this, answered](bool yes) {
                                       // Cleared before the answer is passed on, so that a refresh
                                       // started from there isn't turned away.
                                       asking_ = false;
                                       if (yes) {
                                           coins_.update();
                                           tickets_.update();
                                       }
                                       answered(yes);
                                   }});
}

// After a no, too: the free draw may have been taken on another device.
void UILottery::draw(bool forCoins, int times)
{
    TOGUIDEBYTOUCH(GuidePhase::tapped);
    // Without a payable ticket a paid draw leads to the shop instead of the server. A free draw
    // has times 0 and passes, even with no tickets.
    if (!forCoins && times && app.GameSession->getLottery().ticket_max_unit == 0)
        return buyTickets();
    PublicApi::drawLottery(forCoins, times,
                           {this, [this](const pb::DrawLotteryResponse& reply) {
                                if (agreed(reply))
                                    result_.open({reply.items().begin(), reply.items().end()});
                                else
                                    fmt::print("抽奖失败\n");
                                refresh();
                            }});
}

void UILottery::buyTickets()
{
    // The terms are fetched again when the shop closes, so that tickets bought there count in the
    // pool.
    addFastBuy(*this, {.type = Consts::FastGoodsTypeDefine::TYPE_LOTTERY,
                       .closed = [this] { refresh(); }});
}
