/*
 * Shows the goods that honour buys and trades them in. openHonourShop asks the server for the list
 * and names updateGoodsInfo to take the reply, which becomes one card for each entry; a card's
 * button sends its goods through exchange. The balance lives in the shared tower records, where
 * the request lowers it. showHonour only copies it to the label, so it has to run again after a
 * purchase.
 */
#include "game/tower/HeavenRushTowerHonorShop.hpp"

#include "HeavenRushTower.pb.h"
#include "engine/Button.hpp"
#include "engine/Label.hpp"
#include "game/App.hpp"
#include "game/overlay/Toasts.hpp"
#include "game/pieces/Goods.hpp"
#include "game/pieces/NumberText.hpp"
#include "game/pieces/TurnedCard.hpp"
#include "game/player/GameData.hpp"
#include "game/scenes/Opening.hpp"
#include "game/tower/HeavenRushTower.hpp"
#include "game/tower/TowerRequests.hpp"

static constexpr int rows = 2;
static constexpr Size step{262, 258};

void openHonourShop(Screen& opener)
{
    openOver(
        opener, make<HeavenRushTowerHonorShop>(),
        [](auto then) { PublicApi::getHonourGoods(then); },
        &HeavenRushTowerHonorShop::updateGoodsInfo);
}

HeavenRushTowerHonorShop::HeavenRushTowerHonorShop()
    : Screen("HeavenRushTowerHonorShop.ExportJson"),
      goods_(get<ScrollView>("ScrollView_goods"), takeTemplate<Widget>("goods"), rows, step)
{
    get<Button>("Button_return").onTap([this] { exit(); });
    showHonour();
}

void HeavenRushTowerHonorShop::showHonour()
{
    const int honour = towerRecords().player_info.honor();
    get<Label>("my_honor").setText(getnumformat(honour, ","));
}

void HeavenRushTowerHonorShop::updateGoodsInfo(
    const pb::HeavenRushTowerGetHonorShopGoodsListResponse& reply)
{
    // The builder holds its own copy of the list, so it does not depend on how long the reply
    // lives.
    goods_.build(reply.goods_list_size(), [this, all = reply.goods_list()](Widget& card, int i) {
        initGoodsUI(card, all.at(i));
    });
}

void HeavenRushTowerHonorShop::initGoodsUI(Widget& card,
                                           const pb::HeavenRushTowerRedeemGoodsPB& goods)
{
    // Both kinds of goods come with the same id field: an id found in the equipment table is shown
    // as equipment, any other as an item.
    const bool equipment = app.GameData->equips.find(goods.id());
    Goods shown = equipment ? Goods::equip(goods.id()) : Goods::item(goods.id());
    shown.count = goods.num();
    showGoods(card.get<Widget>("cell"), shown);
    card.get<Label>("goods_name").setText(goods.name());
    card.get<Label>("price").setText(getnumformat(goods.price(), ","));
    card.get<Label>("info").setText(goods.info());
    card.get<Button>("Button_info").onTap([&card] { turnCard(card, true); });
    card.get<Widget>("back").onTap([&card] { turnCard(card, false); });
    // The goods are captured by value, because the button can be tapped long after the reference
    // has ended.
    card.get<Button>("Button_exchange").onTap([this, goods] { exchange(goods); });
}

void HeavenRushTowerHonorShop::exchange(const pb::HeavenRushTowerRedeemGoodsPB& goods)
{
    PublicApi::exchangeHonour(goods, {this, [this](bool agreed) {
                                          if (!agreed) return;
                                          PublicApi::setErrorNoticeMessage("兑换成功", "#GREEN");
                                          showHonour();
                                      }});
}
