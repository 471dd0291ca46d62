/*
 * Takes a purchase for diamonds from the choice of a number to the server's reply. number_ holds
 * the count and totalPrice derives the sum from it. buy compares that sum with the player's
 * diamonds and either sends the request or asks whether to recharge. A reply that agrees runs the
 * opener's callback and closes the window; otherwise it stays open.
 */
#include "game/shop/UIShopBuyWin.hpp"

#include "engine/Button.hpp"
#include "game/App.hpp"
#include "game/common/PublicApi.hpp"
#include "game/guide/Guides.hpp"
#include "game/net/Ask.hpp"
#include "game/overlay/Toasts.hpp"
#include "game/pieces/NumberText.hpp"
#include "game/player/PlayerInfo.hpp"
#include "game/shop/ShopGoods.hpp"
#include "game/shop/ShopRequests.hpp"
#include "game/shop/UIShopRechargeConfirmWin.hpp"
#include "rules/Limits.hpp"

#include <fmt/format.h>

static constexpr double pace = 0.2;

static int diamonds()
{
    return app.GameSession->getPlayerInfo().cash;
}

// How many the player can take. Goods for VIPs are bought one by one, and the server keeps a stack
// from growing beyond its end.
static int mostOf(const define::Store& goods)
{
    if (goods.restrict_way == RestrictWay::VIPLMIT) return 1;
    if (goods.big_type == Consts::ShopGoodsType::Equip) return limit::stack;
    PlayerInfo& player = app.GameSession->getPlayerInfo();
    const SkillBookInfo* const books = player.getSkillBookItem(goods.id);
    // Skill books are counted apart from other items. With 30 in the bag, the most is 30 below
    // limit::stack.
    return limit::stack - (books ? books->num : player.itemNum(goods.id));
}

UIShopBuyWin::UIShopBuyWin(shopMessage goods)
    : Screen("BuyWin.ExportJson"),
      goods_(std::move(goods)),
      number_(get<Widget>("goodsNum"), pace)
{
    number_.setRange(1, mostOf(*goods_.goods));
    number_.onChange([this](int) { setupTotalPrice(); });
    number_.onRaise([this](int next) {
        const bool affordable = next * goods_.originPrice <= diamonds();
        if (!affordable) PublicApi::setErrorNoticeMessage("钻石不足");
        return affordable;
    });
    get<Widget>("veil").onTap([this] { exit(); });
    get<Button>("buyBtn").onTap([this] { buy(); });
    showGoods();
    setupTotalPrice();
    // An offer may end while the player thinks about it.
    everyFrame([this] { setupTotalPrice(); });
}

void UIShopBuyWin::showGoods()
{
    ::showGoods(get<Widget>("itemIcon"), goodsOf(goods_));
    get<Label>("goodsName").setText(goods_.goods->name);
    get<Label>("detailDescription").setText(goods_.goods->description);
}

void UIShopBuyWin::setupTotalPrice()
{
    auto& total = get<Label>("totalPrice");
    total.setText(addStringSpace(totalPrice()));
    // The test matches the one in buy: a sum of 100 with 100 diamonds stays white and can be paid.
    total.setColor(totalPrice() > diamonds() ? Color{255, 0, 0, 255} : white);
}

void UIShopBuyWin::buy()
{
    QuestGuideDo(*this);
    if (totalPrice() <= diamonds()) return requrestBuyGoods();
    add(make<UIShopRechargeConfirmWin>("哎呀，钻石不足了，是否充值？",
                                       UIShopRechargeConfirmWin::Reason::diamonds,
                                       [this] { toChongzhi(); }));
}

// The window gives way to the screen that sells diamonds, if there is one.
void UIShopBuyWin::toChongzhi()
{
    // The opener is looked up before the window exits. Without one, or where nothing can be
    // recharged, the window stays and openRecharge is given the window itself.
    Screen* const below = app.canRecharge ? opener() : nullptr;
    if (below) exit();
    openRecharge(below ? *below : *this);
}

void UIShopBuyWin::requrestBuyGoods()
{
    // The number is noted when the request goes out, so the message names what was bought even if
    // the chooser has moved on since.
    const int number = number_.number();
    const auto bought = [this, number](const pb::StorePurchaseResponse& reply) {
        if (!agreed(reply)) return;
        PublicApi::setErrorNoticeMessage(
            fmt::format("恭喜您购买{}个{}", number, goods_.goods->name), "#WHEAT");
        // This is called unchecked. The default does nothing, so setCallback has to be given a
        // real function too.
        bought_();
        if (Screen* const shop = opener()) {
            QuestGuideDo(122, 5, *shop);
            toGuide("Shop", 4, {.Layer = shop});
        }
        // Leaving comes last, since the steps above still use the window's goods and its opener.
        exit();
    };
    PublicApi::sendToBuyGoods(goods_.goods->id, number, totalPrice(), {this, bought});
}
