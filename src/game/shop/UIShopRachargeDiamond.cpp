/*
 * Sells packs of diamonds and shows the progress to the next VIP level. openRechargeDiamond asks
 * for the list of packs, and showPacks then matches each slot's level with a known pack and fills
 * or hides the slot. recharged_ keeps the total that was last drawn. A check on each frame
 * compares it with the player's total, and refreshMoney redraws everything once they differ.
 */
#include "game/shop/UIShopRachargeDiamond.hpp"

#include "engine/Button.hpp"
#include "engine/Image.hpp"
#include "engine/Label.hpp"
#include "engine/Loop.hpp"
#include "engine/ProgressBar.hpp"
#include "game/App.hpp"
#include "game/Ways.hpp"
#include "game/common/Find.hpp"
#include "game/overlay/Toasts.hpp"
#include "game/pieces/Gates.hpp"
#include "game/pieces/Help.hpp"
#include "game/pieces/MoneyBar.hpp"
#include "game/player/GameData.hpp"
#include "game/player/PlayerInfo.hpp"
#include "game/scenes/GameScene.hpp"
#include "game/scenes/Opening.hpp"
#include "game/scenes/UIRichText.hpp"
#include "game/shop/PackOffer.hpp"
#include "game/shop/Purchasing.hpp"
#include "game/shop/RechargeRequests.hpp"
#include "game/shop/UIVip.hpp"
#include "game/shop/diamondRecharge.hpp"
#include "rules/Activities.hpp"

#include <fmt/format.h>

#include <array>

static constexpr int smallPack = PackOffer::smallPack;

// What stands in each slot, from the upper left on: a picture, and the level of its pack.
namespace {
struct Slot
{
    const char* icon;
    int level;
};
} // namespace
using Slots = std::array<Slot, 8>;

// The two tables part at the fourth slot: the channels show shop_item_3.png for level 4 as well,
// so their later pictures lag one behind, up to shop_item_6.png for level 7. The place in the
// table, counted from 1, is the number at the end of the widgets' names, so rows must not be
// reordered without the layout.
static const Slots& slots()
{
    static constexpr Slots ours{{{"shop_item_1.png", 1},
                                 {"shop_item_2.png", 2},
                                 {"shop_item_3.png", 3},
                                 {"shop_item_4.png", 4},
                                 {"shop_item_5.png", 5},
                                 {"shop_item_6.png", 6},
                                 {"shop_item_7.png", smallPack},
                                 {"shop_month_card_icon.png", 8}}};
    static constexpr Slots channels{{{"shop_item_1.png", 1},
                                     {"shop_item_2.png", 2},
                                     {"shop_item_3.png", 3},
                                     {"shop_item_3.png", 4},
                                     {"shop_item_4.png", 5},
                                     {"shop_item_5.png", 6},
                                     {"shop_item_6.png", 7},
                                     {"shop_month_card_icon.png", 8}}};
    const bool channel = app.PlatformType == Consts::PlatformType::Kesh ||
                         app.PlatformType == Consts::PlatformType::Tumo;
    return channel ? channels : ours;
}

static Picture frame(const std::string& name)
{
    return loop().pictures.frame(name);
}

// --- The screen

UIShopRachargeDiamond::UIShopRachargeDiamond()
    : Screen("RechargeDiamond.ExportJson"),
      recharged_(app.player().accumulatedRecharge)
{
    add(make<MoneyBar>()).setPosition(412, 652);
    get<Button>("exitBtn").onTap([this] { exitAll(); });
    get<Button>("desBtn").onTap([this] { openHelp(*this, "recharge"); });
    get<Button>("vipBtn").onTap([this] { openVip(); });
    get<Button>("rechargeBtn").onTap([this] { openShop(); });
    setupVIPInformation();
    // A receipt may take its time, and then it is of no account who has bought it where.
    everyFrame([this] {
        if (recharged_ != app.player().accumulatedRecharge) refreshMoney();
    });
}

// Draws the packs twice: at once from what is already known, and again when the reply is there,
// whether or not the server agreed.
void UIShopRachargeDiamond::refreshMoney()
{
    // This must come first. setupVIPInformation reads the new total, and the check on each frame
    // would otherwise call here again and again, with a request every time.
    recharged_ = app.player().accumulatedRecharge;
    setupVIPInformation();
    showPacks();
    PublicApi::sendToRechargeDiamond({this, [this](bool) { showPacks(); }});
}

// Joins name and number, so part("btn_buy", 3) finds "btn_buy3".
Widget& UIShopRachargeDiamond::part(const char* name, int slot) const
{
    return get<Widget>(name + std::to_string(slot));
}

bool UIShopRachargeDiamond::showPacks()
{
    const auto& known = app.GameSession->getDiamondGoodsGoodsInfo().diamondGoodsList;
    bool any = false;
    for (int slot = 1; const auto& [icon, level] : slots()) {
        // The list gives an id for a level, and the game data gives the pack for that id. If
        // either is missing, the slot is hidden.
        const int* const id = findIn(known, level);
        const define::Iap* const pack = id ? app.GameData->iaps.find(*id) : nullptr;
        part("part", slot).setVisible(pack);
        if (pack) {
            get<Image>("itemIcon" + std::to_string(slot)).setPicture(frame(icon));
            setupSingleItem(slot, *pack);
            any = true;
        }
        // Hidden slots are counted too, so each pack keeps its place and its numbered widgets.
        ++slot;
    }
    return any;
}

// Only the small pack can be sold out, and only if the first entry of its activity's complete list
// is 0. Without progress, or with an empty list, it is still for sale.
static bool isSoldOut(const define::Iap& pack)
{
    const ActivityProgress* const bought =
        findIn(app.player().getActivityData(), activity::rechargePack);
    return pack.pack_level == smallPack && bought && !bought->complete.empty() &&
           bought->complete.front() == 0;
}

void UIShopRachargeDiamond::setupSingleItem(int slot, const define::Iap& pack)
{
    const PackOffer offer(pack);
    const auto diamonds = std::to_string(offer.original);
    get<Label>("cash_num" + std::to_string(slot)).setText(diamonds);
    // What holds more than diamonds is known by its name.
    for (const char* const name : {"cash_num", "img_zuan_zi"})
        part(name, slot).setVisible(offer.original > 0);
    auto& name = get<Label>("pack_name" + std::to_string(slot));
    name.setText(pack.name);
    // A pack without diamonds shows its name in place of the number. The month card shows its name
    // in any case, beside the number if it has one.
    name.setVisible(offer.original == 0 || pack.pack_level == PackOffer::monthCard);
    get<Label>("label_price" + std::to_string(slot)).setText(fmt::format("{}元", offer.price));
    showPromotion(slot, pack, offer);

    // Worked out when the slot is drawn and copied into the tap handler, so a purchase shows its
    // effect at the next showPacks.
    const bool soldOut = isSoldOut(pack);
    part("btn_buy", slot).setLook(soldOut ? Look::grey : Look::plain);
    // The whole slot takes the tap, not just the button. A grey button therefore still answers,
    // with the reason.
    part("part", slot).onTap([this, &pack, soldOut] {
        if (soldOut)
            PublicApi::setErrorNoticeMessage("您已购买一元礼包，不可以重复购买！");
        else
            clickToRecharge(*this, pack);
    });
}

// The marks of each kind of promotion: a tag, a word beside it, and what is behind the bonus.
struct Marks
{
    const char* tag = "";
    std::string word = {};
    const char* bonusBack = "";
};

// A mark left empty means that its picture is hidden, so a pack without a known promotion shows
// none.
static Marks marksOf(const define::Iap& pack)
{
    switch (pack.promo_way) {
    case PromoWay::discount: {
        // There are pictures for five tenths of the price and up.
        const int tenths = static_cast<int>(pack.new_price / pack.original_price * 10 + 1e-9);
        return {.tag = "ui_qi_sc.png",
                .word = tenths >= 5 && tenths <= 9 ? fmt::format("shop_zhe_{}.png", tenths) : ""};
    }
    case PromoWay::more: return {"ui_qi_mz.png", "ui_shop_mz.png", "ui_shop_zbg.png"};
    case PromoWay::present: return {"ui_qi_zs.png", "", "ui_shop_zbg1.png"};
    case PromoWay::firstMultiple: return {"ui_qi_sc.png", "ui_shop_sc.png", "ui_shop_zbg1.png"};
    default: return {};
    }
}

void UIShopRachargeDiamond::showPromotion(int slot, const define::Iap& pack, const PackOffer& offer)
{
    // Sets the visibility in both cases, because a slot is drawn again on every refresh and may
    // still carry the marks of the last time.
    const auto show = [this, slot](const char* name, const std::string& picture) {
        auto& image = get<Image>(name + std::to_string(slot));
        image.setVisible(!picture.empty());
        if (!picture.empty()) image.setPicture(frame(picture));
    };
    const Marks marks = marksOf(pack);
    const bool first = pack.promo_way == PromoWay::firstMultiple;
    show("proIcon", marks.tag);
    show("proIcon_sc_0_", marks.word);
    // A first purchase has a second picture for its multiple: one for 3, and another for every
    // other value.
    show("proIcon_sc_1_", !first                     ? ""
                          : pack.first_multiple == 3 ? "ui_shop_sc1.png"
                                                     : "ui_shop_sc2.png");
    show("img_zs_bg_", marks.bonusBack);
    get<Label>("Label_num_" + std::to_string(slot)).setText(fmt::format("{}钻石", offer.present()));
}

// --- VIP

void UIShopRachargeDiamond::setupVIPInformation()
{
    const auto& levels = app.GameData->vips;
    // At the highest level there is no next one. The player's own level then supplies the amount
    // to compare with.
    const define::Vip* const next = levels.find(app.player().vip + 1);
    const define::Vip& wanted = next ? *next : levels.get(app.player().vip);
    // With 150 recharged of 300 wanted this is 100 * 150 / 300 = 50. A level that wants nothing
    // counts as full, which also avoids a division by zero.
    const double percent = wanted.cash > 0 ? 100 * recharged_ / wanted.cash : 100;
    get<Label>("vipLevel").setText(std::to_string(app.player().vip));
    get<ProgressBar>("vipPorBar").setPercent(static_cast<float>(percent));
    get("vipPorBar").setVisible(recharged_ > 0);
    get<Label>("vip_money").setText(fmt::format("{}/{}", recharged_, wanted.cash));
    get("Image_vip_max").setVisible(percent >= 100);

    auto& place = get<Widget>("vipLevelUpMessage");
    // This runs again after each payment, so the old text must go, or the new one would lie on top
    // of it.
    place.removeAllChildren();
    // The text names what is still missing: with 300 wanted and 120 recharged, it is 180 yuan.
    const std::string text =
        next ? fmt::format("<white>再充值</><wheat>{}</><white>元即可成为VIP </><wheat>{}</>",
                           wanted.cash - recharged_, next->level)
             : "<white>您的VIP等级已经达到满级</>";
    place.add(make<UIRichText>(text, 23, place.size()))
        .setPosition(place.size().width / 2, place.size().height / 2);
}

// The two screens lead to each other, and never lie on each other twice.
void UIShopRachargeDiamond::openVip()
{
    // The opener is fetched before exit(), and nothing of this screen is used afterwards. If the
    // VIP screen lies below, leaving is enough to get back to it.
    Screen* const below = opener();
    exit();
    if (below && !dynamic_cast<UIVip*>(below)) openWay(*below, doors::vip);
}

void UIShopRachargeDiamond::openShop()
{
    // The callback captures nothing, because this screen is left on the way down to the city.
    exitDownTo(Ground::city, [] {
        const auto* const scene = dynamic_cast<GameScene*>(loop().scenes.current());
        // If the current scene is not a GameScene, the cast gives null and nothing opens. The
        // shop's gate is asked here as well, as this way in does not go through the city's own
        // door.
        if (scene && scene->gameLayer && gates::shop.passes())
            openWay(*scene->gameLayer, doors::shop);
    });
}

void openRechargeDiamond(Screen& opener, const Errand&)
{
    auto screen = make<UIShopRachargeDiamond>();
    // Taken before the screen is moved into openOver, since the request needs it later.
    auto* const asking = screen.get();
    const auto ask = [asking](Then<bool> answered) {
        // The server's own answer is ignored: what counts is whether showPacks could fill at least
        // one slot.
        PublicApi::sendToRechargeDiamond(
            {asking, [asking, answered](bool) { answered(asking->showPacks()); }});
    };
    openOver(opener, std::move(screen), {.ask = ask});
}
