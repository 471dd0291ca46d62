/*
 * Leads to the four shelves and turns through the goods on offer. openShop builds the screen, and
 * the reply to its request runs showOffers, which copies the goods into shopMessages_ and makes
 * one page for each in the same order. Pages keep references into that vector, so its entries must
 * stay in place while the pages use them. A tick each second redraws prices and the time left, and
 * a separate timer turns the pages. Gifts bought here, and purchases reported by an opened shelf,
 * are counted in the same entries.
 */
#include "game/shop/UIShopMenu.hpp"

#include "Store.pb.h"
#include "engine/Button.hpp"
#include "engine/Label.hpp"
#include "engine/PageView.hpp"
#include "game/App.hpp"
#include "game/Ways.hpp"
#include "game/common/Find.hpp"
#include "game/guide/Guides.hpp"
#include "game/overlay/Toasts.hpp"
#include "game/pieces/Goods.hpp"
#include "game/pieces/Help.hpp"
#include "game/pieces/MoneyBar.hpp"
#include "game/pieces/NumberText.hpp"
#include "game/player/PlayerInfo.hpp"
#include "game/scenes/Opening.hpp"
#include "game/shop/ShopGoods.hpp"
#include "game/shop/ShopRequests.hpp"
#include "game/shop/UIShopBuyWin.hpp"
#include "game/shop/UIShopRechargeConfirmWin.hpp"
#include "game/shop/UiShopCategoryGoods.hpp"
#include "game/shop/shopMain.hpp"

#include <fmt/format.h>

#include <cmath>
#include <map>

namespace Shelf = Consts::ShopGoodsType;

static constexpr double turnSeconds = 2;
static constexpr float dotSpacing = 34;

// Members are initialised in the order of their declaration, so pages_ must stay declared before
// paging_, which is built from it.
UIShopMenu::UIShopMenu()
    : Screen("ShopMain.ExportJson"),
      pages_(get<PageView>("PageView")),
      paging_(pages_, get<Widget>("offers"), dotSpacing)
{
    auto& money = get<Widget>("ShopMain").add(make<MoneyBar>());
    money.setPosition(412, 652);
    money.onAddCash([this] { openRecharge(*this); });
    get<Button>("exitBtn").onTap([this] { exitAll(); });
    get<Button>("Button_10").onTap([this] { openHelp(*this, "shop"); });
    bindShelf("equitPanel", Shelf::Equip);
    bindShelf("skillBookPanel", Shelf::SkillBook);
    bindShelf("itemPanel", Shelf::Item);
    bindShelf("vipGoodsPanel", Shelf::VIPGift);
    // A turn brings another offer into view, so the time left is redrawn and the rest period
    // starts anew.
    paging_.onTurn([this] {
        updateOffer();
        turnByItself();
    });
    every(1, [this] { updateOffer(); });
}

// On the way to a shelf there is nothing to see but the backdrop.
void UIShopMenu::show()
{
    get("ShopMain").setVisible(true);
    Screen::show();
}

void UIShopMenu::bindShelf(const char* panel, int category)
{
    auto& shelf = get<Widget>(panel);
    Node& focus = shelf.get("focus");
    // The focus mark is lit while the finger is down or moving, and every other kind of press puts
    // it out.
    shelf.onPress([this, &focus](Press press, const Touch&) {
        focus.setVisible(press == Press::began || press == Press::moved);
        // The guide is told at the first touch, before the tap opens the shelf.
        if (press == Press::began) QuestGuideDo(*this);
    });
    shelf.onTap([this, category] { clickToCategoryGoods(category); });
}

// Hides the front page before the shelf opens, and show() makes it visible again.
void UIShopMenu::clickToCategoryGoods(int category)
{
    get("ShopMain").setVisible(false);
    // A gift may be on offer here, too.
    const auto bought = [this](int id) {
        // The loop does not stop at a hit, so goods listed twice are counted in both entries, and
        // an id that is not on offer changes nothing.
        for (shopMessage& goods : shopMessages_)
            if (goods.goods->id == id) goods.countPurchase(1);
    };
    openShelf(*this, category, {this, bought});
}

// --- What is on offer

void UIShopMenu::showOffers()
{
    shopMessages_.clear();
    // All goods are copied before the first page is filled, because fillPage keeps references to
    // them, and a push_back that moved the vector would leave those dangling.
    for (const auto& [id, goods] : app.GameSession->getShopMain().getGoods())
        shopMessages_.push_back(goods);
    const auto page = takeTemplate<Widget>("promationInfo1");
    for (shopMessage& goods : shopMessages_) fillPage(pages_.push(copy(*page)), goods);
    paging_.update();
    updateOffer();
    turnByItself();
}

// What equipment adds to its wearer. Rates are kept in hundredths of a percent.
struct AttributeText
{
    const char* name;
    std::string value;
};
// Keeps the order of the goods' own attributes and skips keys that are not in the table. A rate of
// 1250 becomes "12.5%", while other values are rounded to whole numbers first, so 37.5 counts as
// 38. Goods without attributes give an empty list.
static std::vector<AttributeText> attributesOf(const shopMessage& goods)
{
    struct Kind
    {
        const char* name;
        bool rate = false;
    };
    static const std::map<std::string_view, Kind> kinds{
        {"base_arm", {"护甲"}},       {"base_arp", {"破甲"}},      {"base_as", {"攻速"}},
        {"base_avo", {"闪避", true}}, {"base_cs", {"暴击", true}}, {"base_hit", {"命中", true}},
        {"base_hp", {"生命"}},        {"base_hp5", {"回血"}},      {"base_ld", {"吸血"}},
        {"base_ma", {"魔攻"}},        {"base_mdr", {"魔免"}},      {"base_mdrp", {"魔穿"}},
        {"base_mr", {"魔抗"}},        {"base_mrp", {"破魔"}},      {"base_ms", {"移速"}},
        {"base_pa", {"物攻"}},        {"base_pdr", {"物免"}},      {"base_pdrp", {"物穿"}},
        {"base_tgs", {"韧性", true}}};
    std::vector<AttributeText> texts;
    if (!goods.attributeDecription) return texts;
    for (const auto& [key, value] : *goods.attributeDecription)
        if (const Kind* const kind = findIn(kinds, std::string_view(key)))
            texts.push_back({kind->name, kind->rate ? fmt::format("{:.10g}%", value / 100)
                                                    : getnumformat(std::lround(value))});
    return texts;
}

// Shows one of three layouts: the description if there are no attributes, the single layer for
// one, the double layer for more. Of three or more, the first two are written.
static void showAttributes(Widget& page, const shopMessage& goods)
{
    const std::vector<AttributeText> texts = attributesOf(goods);
    // The index is not checked here, so callers must know that there are enough texts.
    const auto write = [&page, &texts](std::size_t index, const char* name, const char* value) {
        page.get<Label>(name).setText(texts[index].name);
        page.get<Label>(value).setText(texts[index].value);
    };
    page.get("SingleAttributeLayer").setVisible(texts.size() == 1);
    page.get("DoubleAttributeLayer").setVisible(texts.size() > 1);
    page.get("offer_text").setVisible(texts.empty());
    if (texts.size() == 1) write(0, "ParSingle", "NumValue");
    if (texts.size() > 1) {
        // In the double layer the NumValue labels take the names and the Par labels the values,
        // the other way round from the single layer.
        write(0, "NumValue1", "ParOne");
        write(1, "NumValue2", "ParTwo");
    }
}

// Writes what stays the same for a page. The price and the badges are left to updateOffer, which
// showOffers calls once all pages are filled.
void UIShopMenu::fillPage(Widget& page, shopMessage& goods)
{
    showGoods(page.get<Widget>("goodsIcon"), goodsOf(goods));
    page.get<Label>("goodsName").setText(goods.goods->name);
    page.get<Label>("offer_text").setText(goods.goods->description);
    showAttributes(page, goods);
    page.get<Button>("promotionBtn").onTap([this, &goods] { buy(goods); });
}

// The badge with the time that is left belongs to the page in view.
void UIShopMenu::updateOffer()
{
    // Page i belongs to entry i. All pages are redrawn, not just the one in view, since a
    // neighbour can be seen while scrolling.
    for (std::size_t i = 0; i < shopMessages_.size(); ++i) {
        Node& page = pages_.item(static_cast<int>(i));
        showPrice(page.get<Widget>("price"), shopMessages_[i]);
        page.get("bigIcon_0").setVisible(!shopMessages_[i].isNotInProtomation());
    }
    const bool any = !shopMessages_.empty();
    // Without goods there is no page to ask for, and the null pointer then hides the badge and
    // leaves its time alone.
    const auto* const goods =
        any ? &shopMessages_.at(static_cast<std::size_t>(pages_.currentPage())) : nullptr;
    get("Image_119").setVisible(goods && goods->isEnding());
    if (goods)
        get<Label>("countTime")
            .setText(shopMessage::translateTimesampToTime(goods->remainingTime()));
}

// Every page has its time from when it came to rest. The last one leads back to the first.
void UIShopMenu::turnByItself()
{
    // Both showOffers and each turn come here, so the old timer must go first, or several would
    // turn the pages at once.
    turning_.cancel();
    if (pages_.count() < 2) return;
    turning_ = every(turnSeconds, [this] {
        if (pages_.moving()) return; // under the player's finger
        // The remainder wraps around: with three pages, page 2 leads to (2 + 1) % 3 = 0.
        pages_.scrollToPage((pages_.currentPage() + 1) % pages_.count());
    });
}

// --- Buying

void UIShopMenu::buy(shopMessage& goods)
{
    // Gifts leave here first, because their require_num is a VIP level, while below it is the
    // player's own level.
    if (goods.goods->restrict_way == RestrictWay::VIPLMIT) return buyGift(goods);
    if (goods.goods->restrict_way == RestrictWay::LEVELLIMIT &&
        app.player().level < goods.goods->require_num)
        return PublicApi::setErrorNoticeMessage("您的等级不足，不能购买此商品");
    openOver(*this, make<UIShopBuyWin>(goods), {.hidesOpener = false});
}

// There is one of each, so nobody is asked how many.
void UIShopMenu::buyGift(shopMessage& goods)
{
    const int price = goods.price();
    // The first hindrance that applies is the one told: VIP level, then diamonds, then an earlier
    // purchase.
    const char* const hindrance = app.player().vip < goods.goods->require_num ? "您的VIP等级不够"
                                  : app.player().cash < price ? "您的钻石数量不足"
                                  : goods.isSoldOut()         ? "您已经购买过一次了"
                                                              : nullptr;
    if (hindrance) return PublicApi::setErrorNoticeMessage(hindrance);
    const auto bought = [&goods](const pb::StorePurchaseResponse& reply) {
        // A refused purchase must not be counted, or the gift would look sold out.
        if (!agreed(reply)) return;
        goods.countPurchase(1);
        PublicApi::setErrorNoticeMessage("你购买了" + goods.goods->name, "#WHEAT");
    };
    PublicApi::sendToBuyGoods(goods.goods->id, 1, price, {this, bought});
}

void openShop(Screen& opener, const Errand& errand)
{
    auto screen = make<UIShopMenu>();
    // The reference is taken before the pointer is moved away, and the callbacks below work with
    // it.
    UIShopMenu& menu = *screen;
    const auto ask = [&menu](Then<bool> answered) {
        // The shelves are worth a visit even if there is nothing on offer.
        PublicApi::sendShopMain({&menu, [&menu, answered](bool) {
                                     menu.showOffers();
                                     answered(true);
                                 }});
    };
    const auto shown = [&menu, shelf = errand.target] {
        // A target other than 0 is a shelf's category. The guide's steps belong to the front page,
        // so they are skipped then.
        if (shelf) return menu.clickToCategoryGoods(shelf);
        QuestGuideDo(122, 2, menu);
        toGuide("Shop", 1, {.Layer = &menu});
    };
    openOver(opener, std::move(screen), {.ask = ask, .shown = shown});
}
