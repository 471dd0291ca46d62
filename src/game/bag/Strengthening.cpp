/*
 * Shows what a worn piece is worth and what its next level costs, and sends the tries to raise it.
 * The screen calls show with a hero and a piece; press checks the gate and the stones, locks both
 * buttons and sends the request, and hear takes the answer. hear doesn't free the buttons itself:
 * it calls changed_, and the screen has to respond with another show. The same callback is handed
 * to the shop window.
 */
#include "game/bag/Strengthening.hpp"

#include "engine/Button.hpp"
#include "game/App.hpp"
#include "game/bag/BagRequests.hpp"
#include "game/bag/EquipValues.hpp"
#include "game/common/PublicApi.hpp"
#include "game/net/Ask.hpp"
#include "game/overlay/Toasts.hpp"
#include "game/pieces/Gates.hpp"
#include "game/pieces/Goods.hpp"
#include "game/pieces/Looks.hpp"
#include "game/pieces/NumberText.hpp"
#include "game/player/GameData.hpp"
#include "game/player/PlayerInfo.hpp"
#include "game/scenes/Opening.hpp"
#include "game/shop/UIShopBuyWin.hpp"
#include "rules/Errors.hpp"
#include "rules/Goods.hpp"

#include <fmt/format.h>

#include <algorithm>

static int stonesFor(const EquipInfo& piece)
{
    const define::EquipStrengthen* const row = piece.getDefineStrenthenByID();
    // Only the first item of the cost is read, as the number of stones. No row or no item cost
    // means 0, so press then finds nothing missing.
    return row && !row->item_cost.empty() ? row->item_cost.front().num : 0;
}

Strengthening::Strengthening(Screen& screen, std::function<void()> changed)
    : screen_(screen),
      changed_(std::move(changed))
{
    screen.get<Button>("Button_Intensify").onTap([this] { press(false); });
    screen.get<Button>("Button_Intensify_auto").onTap([this] { press(true); });
}

void Strengthening::show(const CardInfo& hero, const EquipInfo* piece)
{
    card_type_ = hero.card_type;
    // Kept as a copy, so later presses don't depend on the caller's pointer. An empty piece
    // replaces the last one when nothing is worn.
    piece_ = piece ? *piece : EquipInfo();
    screen_.get("focused").setVisible(piece);
    screen_.get("nothing_worn").setVisible(!piece);
    if (piece) {
        showValues();
        showPrice();
    }
    // While an answer is awaited, a redraw must not free the buttons, or a second request could go
    // out before the first is settled.
    allow(piece && !waiting_);
}

void Strengthening::showValues()
{
    const Goods goods = Goods::equip(piece_.equip_id);
    showGoods(screen_.get<Widget>("focus_icon"), goods);
    screen_.get<Label>("focus_name").setText(fmt::format("{} Lv.{}", goods.name, piece_.level));
    auto values = equipValues(piece_);
    // There may be no value, one or two. Filling up to two with empty ones makes the loop clear
    // labels that an earlier piece has written; an empty caption marks such a filler.
    values.resize(2);
    for (std::size_t i = 0; i < values.size(); ++i) {
        const EquipValue& value = values[i];
        const bool shown = !value.caption.empty();
        screen_.get<Label>(fmt::format("value_{}", i + 1))
            .setText(shown ? value.caption + " " + value.text() : "");
        screen_.get<Label>(fmt::format("next_{}", i + 1)).setText(shown ? value.nextText() : "");
    }
}

void Strengthening::showPrice()
{
    const define::EquipStrengthen* const row = piece_.getDefineStrenthenByID();
    const int stones = stonesFor(piece_);
    const std::string held = addStringSpace(app.player().itemNum(item::strengtheningStone));
    screen_.get<Label>("item_num").setText(stones ? fmt::format("{}/{}", held, stones) : "0");
    screen_.get<Label>("coin_num").setText(addStringSpace(row ? row->coin_cost : 0));
    const define::Vip* const vip = app.GameData->vips.find(app.player().vip);
    const double bonus = vip ? vip->equipment_strengthen_rate : 0;
    // The VIP bonus is added in percentage points and the sum ends at 100: 95 and a bonus of 10
    // show 100%.
    screen_.get<Label>("success_rate")
        .setText(row ? fmt::format("成功率{:g}%", std::min(row->success_rate + bonus, 100.)) : "");
}

// The smith serves nobody below his level, and says so to whoever asks.
void Strengthening::allow(bool allowed)
{
    const bool open = gates::strengthening.isOpen();
    for (const char* const name : {"Button_Intensify", "Button_Intensify_auto"}) {
        auto& button = screen_.get<Button>(name);
        PublicApi::setButtonState(button, allowed);
        if (!open) button.setLook(Look::grey);
    }
    screen_.get("success_rate").setVisible(allowed && open);
}

void Strengthening::press(bool onAndOn)
{
    if (!gates::strengthening.passes()) return;
    // With 5 stones needed and 3 held, 2 are missing: the shop opens for 2 and no request is sent.
    const int missing = stonesFor(piece_) - app.player().itemNum(item::strengtheningStone);
    if (missing > 0) return toBuyItemPanel(missing);
    // Set before the request goes out, so that any show until the answer keeps the lock.
    waiting_ = true;
    allow(false);
    // The piece goes along as a copy, so the message names the one that was tried even if another
    // is in focus by then.
    PublicApi::strengthenEquip(
        card_type_, piece_.sid, onAndOn,
        {&screen_, [this, piece = piece_](const auto& reply) { hear(piece, reply); }});
}

void Strengthening::hear(const EquipInfo& piece, const pb::EquipStrengthenResponse& reply)
{
    // Has to be cleared before changed_, because show reads it when it decides on the buttons.
    waiting_ = false;
    changed_();
    if (!agreed(reply)) {
        // The refusal is read only for its reason, not for a number, so the shop starts at one
        // stone.
        if (reply.response().error() == error::lacksStones) toBuyItemPanel(1);
        return;
    }
    const std::string name = piece.getEquipName();
    // An agreed reply only means that the try took place. An unchanged level is a failed try, and
    // the stones and coins in the reply were still spent.
    if (reply.new_level() == reply.old_level())
        PublicApi::setErrorNoticeMessage(name + "强化失败，失败乃成功之母！");
    else
        PublicApi::setErrorNoticeMessage(fmt::format("{}成功强化到{}级", name, reply.new_level()),
                                         "#WHEAT");
}

void Strengthening::toBuyItemPanel(int count)
{
    auto& window = openOver(screen_, make<UIShopBuyWin>(shopMessage(item::strengtheningStone)),
                            {.hidesOpener = false});
    window.setGoodsNum(count);
    window.setCallback([this] { changed_(); });
}
