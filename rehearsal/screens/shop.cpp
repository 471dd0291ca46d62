#include "game/App.hpp"
#include "game/shop/UIShopMenu.hpp"
#include "game/shop/UIShopRachargeDiamond.hpp"
#include "game/shop/UIVip.hpp"
#include "game/shop/UiShopCategoryGoods.hpp"
#include "mox/RechargeDiamondLayer.hpp"
#include "rehearsal/screens/Features.hpp"
#include "rehearsal/screens/Showing.hpp"

// Where recharging is on, and a store that pays.
static void sellDiamonds(Client& client)
{
    app.canRecharge = true;
    client.device().store.receipt = "paid";
}

static SamplePlayer newcomer()
{
    return player().withLevel(5).withDiamonds(120).withCoins(3400);
}
static SamplePlayer regular()
{
    return player().withLevel(40).withDiamonds(28350).withCoins(1284000).withVip(4);
}

static ScreenPath shelf(const std::string& name, const SamplePlayer& who, int category,
                        const std::string& then = {})
{
    return {name, [=](Client& client) {
                client.enterCity(who);
                sellDiamonds(client);
                client.open<UIShopMenu>({.page = {}, .target = category});
                client.awaitScreen<UiShopCategoryGoods>();
                client.pass(0.5);
                if (!then.empty()) client.tap(then);
            }};
}

template <class T>
static ScreenPath opened(const std::string& name, const SamplePlayer& who,
                         const std::string& then = {})
{
    return {name, [=](Client& client) {
                client.enterCity(who);
                sellDiamonds(client);
                client.open<T>();
                if (!then.empty()) client.tap(then);
            }};
}

std::vector<ScreenPath> shopScreens()
{
    namespace Shelf = Consts::ShopGoodsType;
    return {
        opened<UIShopMenu>("UIShopMenuNew", newcomer()),
        opened<UIShopMenu>("UIShopMenu", regular()),
        shelf("UiShopEquipmentNew", newcomer(), Shelf::Equip),
        shelf("UiShopEquipment", regular(), Shelf::Equip),
        shelf("UiShopItems", regular(), Shelf::Item),
        shelf("UiShopItemTurned", regular(), Shelf::Item, "detialBtn"),
        shelf("UiShopBooks", regular(), Shelf::SkillBook),
        shelf("UiShopGiftsNew", newcomer(), Shelf::VIPGift, "itemPanel"),
        shelf("UiShopGifts", regular(), Shelf::VIPGift),
        opened<UIShopRachargeDiamond>("UIShopRachargeDiamondNew", newcomer()),
        opened<UIShopRachargeDiamond>("UIShopRachargeDiamond", regular()),
        opened<UIShopRachargeDiamond>("UIShopRachargeDiamondBuying", regular(), "part3"),
        opened<UIVip>("UIVipNew", newcomer()),
        opened<UIVip>("UIVip", regular()),
        opened<UIVip>("UIVipHighest", player().withLevel(40).withVip(11)),
    };
}
