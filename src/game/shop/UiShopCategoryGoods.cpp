/*
 * Shows one category of the shop's goods in a grid and lets the player buy from it. openShelf asks
 * the server for the category; on the answer showShelf copies the goods from shopMain into
 * shopMessages_ and builds a cell for each. Cell i belongs to shopMessages_[i], and the cells'
 * handlers hold references to those elements, so the vector must not grow or shrink without a new
 * build. A tap goes through restrictWayBuy to the buying window, whose callback counts the
 * purchase, redraws the cell and tells the menu. A timer redraws the cells, so that prices and
 * countdowns follow the clock.
 */
#include "game/shop/UiShopCategoryGoods.hpp"

#include "engine/Button.hpp"
#include "engine/Image.hpp"
#include "engine/Label.hpp"
#include "engine/Loop.hpp"
#include "game/App.hpp"
#include "game/common/Find.hpp"
#include "game/guide/Guides.hpp"
#include "game/overlay/Toasts.hpp"
#include "game/pieces/Goods.hpp"
#include "game/pieces/MoneyBar.hpp"
#include "game/pieces/Paging.hpp"
#include "game/pieces/TurnedCard.hpp"
#include "game/player/PlayerInfo.hpp"
#include "game/scenes/Opening.hpp"
#include "game/scenes/Shown.hpp"
#include "game/shop/ShopGoods.hpp"
#include "game/shop/ShopRequests.hpp"
#include "game/shop/UIShopBuyWin.hpp"
#include "game/shop/UIShopRechargeConfirmWin.hpp"
#include "game/shop/shopMain.hpp"

#include <fmt/format.h>

#include <map>
#include <utility>

namespace Shelf = Consts::ShopGoodsType;

static constexpr int rows = 2;
static constexpr Size cellStep{368 + 39, 250 + 35};

// What the shelves differ in.
struct ShelfKind
{
    const char* title;
    void (*request)(Then<bool>);
};
static const ShelfKind& kindOf(int category)
{
    static const std::map<int, ShelfKind> kinds{
        {Shelf::Equip, {"ub_bg_013.png", PublicApi::sendShopEquip}},
        {Shelf::SkillBook, {"ub_bg_014.png", PublicApi::sendShopSkillBook}},
        {Shelf::Item, {"ub_bg_015.png", PublicApi::sendShopItem}},
        {Shelf::VIPGift, {"shop_title_viplb.png", PublicApi::sendShopVIPGift}}};
    // Throws std::out_of_range for a category that has no entry above.
    return kinds.at(category);
}

UiShopCategoryGoods::UiShopCategoryGoods(int category, Then<int> bought)
    : Screen("CategoryGoods.ExportJson"),
      bought_(std::move(bought)),
      itemPanels_(get<ScrollView>("scrollView"), takeTemplate<Widget>("itemPanel"), rows, cellStep)
{
    auto& money = add(make<MoneyBar>());
    money.setPosition(412, 652);
    money.onAddCash([this] { openRecharge(*this); });
    get<Image>("titleIcon").setPicture(loop().pictures.frame(kindOf(category).title));
    get<Button>("exitBtn").onTap([this] { exitAll(); });
    get<Button>("returnBtn").onTap([this] { exit(); });
    addScrollArrows(get<ScrollView>("scrollView"), get<Widget>("Button_left"),
                    get<Widget>("Button_right"));
    itemPanels_.sayWhenEmpty("货架空空，过会儿再来看看");
    every(1, [this] { countDown(); });
}

void UiShopCategoryGoods::showShelf()
{
    // The list is completed before the cells are built, because push_back may move its elements
    // and fillCell hands out references to them. These are copies: a purchase counted here doesn't
    // change what shopMain holds.
    shopMessages_.clear();
    for (const auto& [id, goods] : app.GameSession->getShopMain().getGoods())
        // What costs money stands here only where there is a way to pay.
        if (goods.goods->rmb == 0 || app.canRecharge) shopMessages_.push_back(goods);
    itemPanels_.build(static_cast<int>(shopMessages_.size()), [this](Widget& cell, int index) {
        fillCell(cell, shopMessages_[static_cast<std::size_t>(index)]);
    });
}

// --- Cells

void UiShopCategoryGoods::fillCell(Widget& cell, shopMessage& goods)
{
    showGoods(cell.get<Widget>("itemIcon"), goodsOf(goods));
    cell.get<Label>("goodsName").setText(goods.goods->name);
    cell.get<Label>("detilInfo").setText(goods.goods->description);
    // Lit while the finger is down or moving, and dark again once the press ends or is cancelled.
    Node& focus = cell.get("focus");
    cell.onPress([this, &focus](Press press, const Touch&) {
        focus.setVisible(press == Press::began || press == Press::moved);
        if (press == Press::began) QuestGuideDo(*this);
    });
    // While the back of the card is up, a tap only turns it to the front again. Buying takes a tap
    // on the front.
    cell.onTap([this, &cell, &goods] {
        if (cell.get("back").visible())
            turnCard(cell, false);
        else
            restrictWayBuy(cell, goods);
    });
    cell.get<Button>("detialBtn").onTap([&cell] { turnCard(cell, true); });
    updateCell(cell, goods);
}

// What the player needs before he may buy it.
static std::string missingFor(const define::Store& goods)
{
    // With a VIP limit of 3, a player of VIP 2 reads 需要VIP3, and one of VIP 3 gets an empty text.
    // updateCell asks again on each tick, so the line goes away once the player has risen far
    // enough.
    const int required = goods.require_num;
    if (goods.restrict_way == RestrictWay::VIPLMIT && app.player().vip < required)
        return fmt::format("需要VIP{}", required);
    if (goods.restrict_way == RestrictWay::LEVELLIMIT && app.player().level < required)
        return fmt::format("需要{}级", required);
    return {};
}

void UiShopCategoryGoods::updateCell(Widget& cell, const shopMessage& goods)
{
    // Everything that depends on the clock or the player is set here, and what stays the same in
    // fillCell. When an offer runs out, the next call takes away the icon and the countdown and
    // shows the price anew.
    const bool cheaper = !goods.isNotInProtomation();
    showPrice(cell.get<Widget>("price"), goods);
    cell.get("promotionIcon").setVisible(cheaper);
    cell.get("countTimePanel").setVisible(goods.isEnding());
    cell.get<Label>("countTime")
        .setText(shopMessage::translateTimesampToTime(goods.remainingTime()));
    cell.get("soldOut").setVisible(goods.isSoldOut());
    cell.get<Label>("require").setText(missingFor(*goods.goods));
}

void UiShopCategoryGoods::countDown()
{
    for (int i = 0; i < itemPanels_.count(); ++i)
        updateCell(itemPanels_.cell(i), shopMessages_[static_cast<std::size_t>(i)]);
}

// --- Buying

void UiShopCategoryGoods::restrictWayBuy(Widget& cell, shopMessage& goods)
{
    // The first check that fails decides the answer. Too low a level brings a notice, too low a
    // VIP level an offer to recharge, since money can raise only the latter. Being sold out is
    // looked at last, so whoever may not buy hears of that first.
    const int required = goods.goods->require_num;
    if (goods.goods->rmb != 0) return; // is bought with the packs of diamonds
    if (goods.goods->restrict_way == RestrictWay::LEVELLIMIT && app.player().level < required)
        return PublicApi::setErrorNoticeMessage("您的等级不足，不能购买此商品");
    if (goods.goods->restrict_way == RestrictWay::VIPLMIT && app.player().vip < required)
        return askToRecharge();
    if (goods.isSoldOut())
        return PublicApi::setErrorNoticeMessage("您已经购买此商品了，不能继续购买");
    openBuyWindow(cell, goods);
}

void UiShopCategoryGoods::askToRecharge()
{
    // Made before the window exists, so it has to look the window up on this screen. The window is
    // closed before the recharge opens; without a way to pay it is left open.
    const auto agreed = [this] {
        if (app.canRecharge) shownOn<UIShopRechargeConfirmWin>(*this)->exit();
        openRecharge(*this);
    };
    add(make<UIShopRechargeConfirmWin>("你想要充值提升vip等级吗？",
                                       UIShopRechargeConfirmWin::Reason::vipLevel, agreed));
}

void UiShopCategoryGoods::openBuyWindow(Widget& cell, shopMessage& goods)
{
    auto screen = make<UIShopBuyWin>(goods);
    UIShopBuyWin& window = *screen;
    // The count has to change before the redraw, which reads it. A VIP gift with one left drops to
    // 0, isSoldOut becomes true, and the cell shows soldOut at once. The menu gets the id last.
    window.setCallback([this, &cell, &goods] {
        goods.countPurchase(1); // more are never sold at once of what is limited
        updateCell(cell, goods);
        bought_(goods.goods->id);
    });
    openOver(*this, std::move(screen), {.hidesOpener = false, .shown = [&window] {
                                            QuestGuideDo(122, 4, window);
                                            toGuide("Shop", 3, {.Layer = &window});
                                        }});
}

void openShelf(Screen& menu, int category, Then<int> bought)
{
    auto screen = make<UiShopCategoryGoods>(category, std::move(bought));
    UiShopCategoryGoods& shelf = *screen;
    // The shelf is filled before the answer is passed on. It passes on true whatever the server
    // replied, so a refusal doesn't count as a failure to open.
    const auto ask = [&shelf, category](Then<bool> answered) {
        kindOf(category).request({&shelf, [&shelf, answered](bool) {
                                      shelf.showShelf();
                                      answered(true);
                                  }});
    };
    const auto shown = [&shelf, category] {
        // Only the shelf of items has steps in the guide.
        if (category != Shelf::Item) return;
        QuestGuideDo(122, 3, shelf);
        toGuide("Shop", 2, {.Layer = &shelf});
    };
    openOver(menu, std::move(screen), {.ask = ask, .shown = shown});
}
