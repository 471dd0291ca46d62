/*
 * Runs the board on which one entry of the bag is sold or used in a chosen number. open has to
 * come first: it keeps the entry and the follow-up, fills the panel and sets the chooser's range.
 * From then on each change of the number redraws the price, and mayRaise can refuse a higher one.
 * sell and use send what was kept, and the follow-up is called only if the server agrees.
 */
#include "game/bag/SellBoard.hpp"

#include "engine/Button.hpp"
#include "game/App.hpp"
#include "game/account/Rewards.hpp"
#include "game/bag/BagRequests.hpp"
#include "game/common/PublicApi.hpp"
#include "game/net/Ask.hpp"
#include "game/overlay/Toasts.hpp"
#include "game/pieces/NumberText.hpp"
#include "game/player/GameData.hpp"
#include "game/player/PlayerInfo.hpp"
#include "rules/Limits.hpp"

#include <fmt/format.h>

using namespace engine;
namespace Type = Consts::FastGoodsTypeDefine;

static int energy()
{
    return app.GameSession->getPlayerInfo().energy;
}

// Boxes and most gifts are opened one at a time.
static bool isOneAtATime(int item)
{
    return (item >= 60001 && item <= 60003) || (item >= 70002 && item <= 70016);
}

SellBoard::SellBoard(Widget& panel) : panel_(panel), count_(panel.get<Widget>("sell_count"))
{
    panel.onTap([this] { close(); });
    // Keeps a tap on the board itself from counting as one on the panel around it, which would
    // close it.
    panel.get<Widget>("Image_sell_board").setTouchEnabled(true);
    panel.get<Button>("Button_sellboard_close").onTap([this] { close(); });
    panel.get<Button>("Button_item_sell_0").onTap([this] { sell(); });
    panel.get<Button>("Button_use_0").onTap([this] { use(); });
    count_.onChange([this](int) { showPrice(); });
    count_.onRaise([this](int next) { return mayRaise(next); });
}

void SellBoard::open(const BagEntry& entry, Then<> done)
{
    entry_ = entry;
    done_ = std::move(done);

    const Goods goods = entry.goods();
    panel_.get<Label>("sell_item_name").setText(goods.name);
    panel_.get<Label>("sell_description").setText(goods.description);
    showGoods(panel_.get<Widget>("sell_icon"), goods);
    // Set anew for each entry, since mayRaise may have narrowed the range for the one before.
    count_.setRange(1, isOneAtATime(entry.id) ? 1 : entry.left());
    count_.set(1);
    showPrice();

    panel_.get("sell_where").setVisible(entry.kind != BagEntry::Kind::equip);
    const bool sellable = entry.canSell();
    panel_.get("price").setVisible(sellable);
    panel_.get("Button_item_sell_0").setVisible(sellable);
    panel_.get("Button_use_0").setVisible(!sellable && entry.canUse());
    panel_.setVisible(true);
}

void SellBoard::close()
{
    panel_.setVisible(false);
}

void SellBoard::showPrice()
{
    panel_.get<Label>("sell_coin_num").setText(addStringSpace(entry_.price() * count_.number()));
}

// Energy ends at 200, so no more of it is taken out than fits, but for the last piece.
bool SellBoard::mayRaise(int next)
{
    if (entry_.type != Type::TYPE_ENERGY || !entry_.canUse()) return true;
    const int each = app.GameData->items.get(entry_.id).use_setting.front().effect_value;
    if (energy() >= limit::energy) {
        PublicApi::setErrorNoticeMessage("当前体力达到最大值,暂时无法使用");
        return false;
    }
    // Asks whether there is still room before the last piece. With energy 150, a limit of 200 and
    // 20 a piece, 3 pass because 150 + 40 is below 200, though they reach 210; 4 are refused
    // because 150 + 60 isn't.
    if (energy() + (next - 1) * each < limit::energy) return true;
    PublicApi::setErrorNoticeMessage("体力将会达到最大值,暂时无法增加");
    // The present number becomes the highest, until open sets a new range.
    count_.setRange(1, count_.number());
    return false;
}

void SellBoard::sell()
{
    // Closing only hides the panel, so the entry and the number can still be read below.
    close();
    // The follow-up is copied, as the board may be open for another entry when the answer comes.
    const auto sold = [done = done_](const pb::SellBagItemResponse& reply) {
        if (!agreed(reply) || !done.awaited()) return;
        PublicApi::setErrorNoticeMessage(fmt::format("获得 {}金币", reply.coin_num()), "#WHEAT");
        done();
    };
    if (entry_.kind == BagEntry::Kind::equip)
        PublicApi::sellEquip(entry_.sid, {&panel_, sold});
    else
        PublicApi::sellItem(entry_.id, count_.number(), {&panel_, sold});
}

void SellBoard::use()
{
    // Checked before closing, so the board stays open on a refusal.
    if (entry_.type == Type::TYPE_ENERGY && energy() >= limit::energy)
        return PublicApi::setErrorNoticeMessage("当前体力达到最大值");
    close();
    const auto used = [done = done_](const pb::BagItemUseResponse& reply) {
        if (agreed(reply)) done();
    };
    PublicApi::fastUse(entry_.id, count_.number(), {}, {&panel_, used});
}
