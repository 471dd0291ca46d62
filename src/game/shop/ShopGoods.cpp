/*
 * Turns an entry of the shop into the goods and the price that screens show. Texts are set before
 * anything is measured, because the strike and the centring follow the width of the labels.
 */
#include "game/shop/ShopGoods.hpp"

#include "engine/Image.hpp"
#include "engine/Label.hpp"
#include "engine/Loop.hpp"
#include "game/common/Consts.hpp"
#include "game/pieces/NumberText.hpp"
#include "game/shop/shopMessage.hpp"

#include <fmt/format.h>

using namespace engine;

static constexpr float lineBeyond = 12; // how much wider the strike is than what it strikes out

static const char* currencyOf(const define::Store& goods)
{
    // Real money goes first, then diamonds; goods with neither are priced in coins.
    if (goods.rmb != 0) return "shop_moneyIcon.png";
    return goods.cash != 0 ? "diamond.png" : "coin.png";
}

Goods goodsOf(const shopMessage& goods)
{
    const int id = goods.goods->id;
    return goods.goods->big_type == Consts::ShopGoodsType::Equip ? Goods::equip(id)
                                                                 : Goods::item(id);
}

void showPrice(Widget& price, const shopMessage& goods)
{
    const bool cheaper = !goods.isNotInProtomation();
    auto& regular = price.get<Label>("originPrice");
    regular.setVisible(cheaper);
    regular.setText(addStringSpace(goods.originPrice));
    Node& line = price.get("deleteLine");
    // The strike follows the width of the text just set: a label 80 wide gets a line of 92.
    line.setSize({regular.size().width + lineBeyond, line.size().height});
    line.setPosition(regular.size().width / 2, regular.size().height / 2);

    auto& icon = price.get<Image>("moneyIcon");
    auto& now = price.get<Label>("promotionPrice");
    icon.setPicture(loop().pictures.frame(currencyOf(*goods.goods)));
    now.setText(goods.goods->rmb != 0 ? fmt::format("{}", goods.goods->rmb)
                                      : addStringSpace(goods.price()));
    // Both stand in the middle together.
    const float gap = 6, width = icon.size().width + gap + now.size().width;
    // In a price 200 wide, an icon of 40 and a number of 60 take 106 with the gap, so they begin
    // at 47.
    const float left = (price.size().width - width) / 2;
    // While the old price is shown too, the current one moves down to make room for it.
    const float y = cheaper ? price.size().height * 0.3f : price.size().height / 2;
    icon.setPosition(left + icon.size().width / 2, y);
    now.setPosition(left + icon.size().width + gap, y);
}
