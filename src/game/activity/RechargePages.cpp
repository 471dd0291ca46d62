/*
 * Builds the pages for the first recharge and the small pack, and fills the shop's panel for
 * newcomers. The first page is drawn at once with a provisional day and again when the server has
 * named the real one. The second is drawn once and then watches each frame whether the pack is
 * sold, in which case it closes the panel.
 */
#include "game/activity/RechargePages.hpp"

#include "Activity.pb.h"
#include "engine/Button.hpp"
#include "engine/Image.hpp"
#include "engine/Label.hpp"
#include "engine/Loop.hpp"
#include "game/App.hpp"
#include "game/Ways.hpp"
#include "game/account/Rewards.hpp"
#include "game/activity/Activities.hpp"
#include "game/activity/ActivityRequests.hpp"
#include "game/activity/UIFtue.hpp"
#include "game/player/GameData.hpp"
#include "game/shop/Purchasing.hpp"
#include "game/shop/UIShopRechargeConfirmWin.hpp"
#include "rules/Errors.hpp"

#include <fmt/format.h>

using namespace engine;
namespace Active = Consts::ActiveDefineType;

static void showItem(Widget& item, const Goods& goods)
{
    showGoods(item.get<Widget>("cell"), goods);
    item.get<Label>("item_name").setText(goods.name);
}

// --- The first recharge

FirstRechargePage::FirstRechargePage(UIFtue& panel, Widget& page) : ActivityPage(panel, page)
{
    page_.get<Button>("Button_receive").onTap([this] { receive(); });
    // Day 0 is outside the first week, so until the server answers, the page shows the goods of
    // row 2 and no day.
    showDay(0);
}

void FirstRechargePage::updateLayer(std::function<void()> reveal)
{
    constexpr int dayOfFirstRecharge = 2;
    PublicApi::getActivityInfo(
        dayOfFirstRecharge,
        {&panel_, [this, reveal = std::move(reveal)](const pb::ActivityInfoResponse& reply) {
             // An empty list counts as day 0. reveal() is called after a refusal, too, since the
             // panel makes the page visible only from there.
             if (agreed(reply)) showDay(reply.value_size() ? reply.value(0) : 0);
             reveal();
         }});
}

void FirstRechargePage::showDay(int day)
{
    // Days 1 to 7 show their picture, such as ui_sc_3.png for day 3, and the goods of row 1. All
    // other days, 0 among them, hide the picture and show row 2.
    const bool firstWeek = day >= 1 && day <= 7;
    page_.get("image_counttime").setVisible(firstWeek);
    if (firstWeek)
        page_.get<Image>("image_day")
            .setPicture(loop().pictures.frame(fmt::format("ui_sc_{}.png", day)));
    const std::vector<Goods> goods =
        goodsOf(activityRow(activity::firstRecharge, firstWeek ? 1 : 2));
    constexpr std::size_t places = 5;
    // Places without goods are hidden, and goods beyond the fifth are not shown. Both calls of
    // showDay() pass here, so an item hidden once can come back.
    for (std::size_t i = 0; i < places; ++i) {
        auto& item = page_.get<Widget>(fmt::format("item{}", i + 1));
        item.setVisible(i < goods.size());
        if (i < goods.size()) showItem(item, goods[i]);
    }
}

// Players who haven't recharged yet are led to the place to do so.
void FirstRechargePage::receive()
{
    const auto take = [this](const pb::RewardLoginResponse& reply) {
        if (agreed(reply)) {
            showTaken(reply);
            panel_.exit();
        } else if (reply.response().error() == error::noRecharge) {
            // Only this one error leads to the recharge. After others the panel stays as it is.
            openRecharge(panel_);
        }
    };
    PublicApi::sendActivityReward(activity::firstRecharge, 0, {&panel_, take});
}

// --- The small pack

SmallPackPage::SmallPackPage(UIFtue& panel, Widget& page) : ActivityPage(panel, page)
{
    page_.get<Button>("Button_receive").onTap([this] { buy(); });
    // Wherever it was bought, there is nothing left to sell here.
    page_.everyFrame([this] {
        // While the panel isn't shown, the exit is put off to a later frame.
        if (isOver(activity::rechargePack) && panel_.shown()) panel_.exit();
    });
    constexpr float step = 170;
    auto& place = page_.get<Widget>("Panel_84");
    // The item serves as a pattern: it is taken out of its place and only copies of it go back in.
    // Its position is still read below.
    const auto item = std::static_pointer_cast<Widget>(place.get("item").remove());
    const std::vector<Goods> goods = goodsOf(activityRow(activity::rechargePack, 1));
    // Centres the row on where the item was: for 3 goods and an item at 400, the slots stand at
    // 230, 400 and 570. Without goods the unsigned size() - 1 wraps round, but x is then never
    // used.
    float x = item->position().x - step * static_cast<float>(goods.size() - 1) / 2;
    for (const Goods& one : goods) {
        Widget& slot = place.add(copy(*item));
        showItem(slot, one);
        slot.setPosition(x, item->position().y);
        x += step;
    }
}

void SmallPackPage::buy()
{
    constexpr int smallPack = 1;
    // If the definitions have no such pack, the tap does nothing.
    if (const define::Iap* const pack = app.GameData->getDiamondGoodsDefine().find(smallPack))
        clickToRecharge(panel_, *pack);
}

// --- What the shop has

void initXs(UIFtue& panel, Widget& page)
{
    constexpr int places = 7;
    for (int i = 1; i <= places; ++i) {
        auto& item = page.get<Widget>(fmt::format("item{}", i));
        // Odd places get the first caption and even ones the second. The pictures are one ahead of
        // the places, from ui_tj_2.png to ui_tj_8.png.
        item.get<Label>("label_name").setText(i % 2 ? "抽奖券 挑战令" : "强化石 扫荡券");
        item.get<Image>("image_num")
            .setPicture(loop().pictures.frame(fmt::format("ui_tj_{}.png", i + 1)));
    }
    page.get<Button>("Button_receive").onTap([&panel] { openWay(panel, doors::shop); });
}
