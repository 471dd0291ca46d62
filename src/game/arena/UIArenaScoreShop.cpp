/*
 * Shows the score shop's goods in a scrolling grid and sells them for arena score. An update
 * copies the goods into goods_, builds the grid from them and then shows the score. The buy
 * buttons keep references into goods_, so whoever changes that vector must build the grid again. A
 * purchase goes to the server, and once it is agreed to, the score and the buttons are refreshed.
 */
#include "game/arena/UIArenaScoreShop.hpp"

#include "Arena.pb.h"
#include "engine/Button.hpp"
#include "engine/Image.hpp"
#include "engine/Label.hpp"
#include "game/App.hpp"
#include "game/arena/ArenaRequests.hpp"
#include "game/arena/arenaPlayer.hpp"
#include "game/overlay/Toasts.hpp"
#include "game/pieces/Goods.hpp"
#include "game/pieces/Looks.hpp"
#include "game/pieces/NumberText.hpp"
#include "game/pieces/TurnedCard.hpp"

#include <fmt/format.h>

static constexpr int rows = 2;
static constexpr Size step{407, 292};

static int score()
{
    return app.GameSession->getArenaPlayers().arenaScore;
}

UIArenaScoreShop::UIArenaScoreShop()
    : Screen("Arena_ScoreShopUI.ExportJson"),
      cell_(takeTemplate<Widget>("itemPanel")),
      grid_(get<ScrollView>("ScrollView"), cell_, rows, step)
{
    get<Button>("returnBtn").onTap([this] { exit(); });
}

void UIArenaScoreShop::update()
{
    const scoreItem& shop = app.GameSession->getScoreItem();
    goods_ = shop.items;
    // With 3 items and 2 pieces of equipment, index 3 is the first piece.
    goods_.insert(goods_.end(), shop.equipments.begin(), shop.equipments.end());
    grid_.build(static_cast<int>(goods_.size()), [this](Widget& cell, int index) {
        fill(cell, goods_.at(static_cast<std::size_t>(index)));
    });
    showScore();
}

void UIArenaScoreShop::fill(Widget& cell, const ScoreGoods& goods)
{
    const Goods shown = Goods::of(goods.goods);
    cell.get<Label>("itemName").setText(shown.name);
    cell.get<Label>("descriptionText").setText(shown.description);
    showFrame(cell.get<Image>("Image_13"), shown);
    showIcon(cell.get<Image>("itemIcon"), shown);
    cell.get<Label>("priceText").setText(setStringFormat(goods.score_cost));
    cell.get<Label>("numText").setText(std::to_string(goods.num));
    cell.get<Widget>("detialBtn").onTap([&cell] { turnCard(cell, true); });
    cell.get<Widget>("back").onTap([&cell] { turnCard(cell, false); });
    cell.get<Button>("buyBtn").onTap([this, &goods] { buy(goods); });
    showAffordable(cell, goods);
}

// A grey button tells why it is grey when it is pressed.
void UIArenaScoreShop::showAffordable(Widget& cell, const ScoreGoods& goods)
{
    // An exact match is enough: a score of 100 buys what costs 100.
    const bool affordable = score() >= goods.score_cost;
    cell.get<Button>("buyBtn").setBright(affordable);
    PublicApi::makeImageGray(cell.get<Widget>("buyBtn"), !affordable);
}

void UIArenaScoreShop::showScore()
{
    get<Label>("ownCoins").setText(setStringFormat(score()));
    // Cell i stands for goods_[i], so the grid must not have more cells than there are goods, or
    // at() throws.
    for (int i = 0; i < grid_.count(); ++i)
        showAffordable(grid_.cell(i), goods_.at(static_cast<std::size_t>(i)));
}

void UIArenaScoreShop::buy(const ScoreGoods& goods)
{
    if (score() < goods.score_cost) return PublicApi::setErrorNoticeMessage("积分不足");
    // Number and name are copied, because the answer comes later, when goods_ may have been filled
    // anew.
    const auto take = [this, num = goods.num,
                       name = goods.goods.name](const pb::ScoreRedeemResponse& reply) {
        if (!agreed(reply)) return;
        PublicApi::setErrorNoticeMessage(
            fmt::format("您花费{}积分购买了{}个{}", reply.score_cost(), num, name), "#GREEN");
        // A lower score can put other goods out of reach too, so the whole grid is gone through.
        showScore();
    };
    PublicApi::senderToBuyScoreGoods(goods, 1, {this, take});
}
