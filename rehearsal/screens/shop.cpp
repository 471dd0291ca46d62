/*
 * Shows the shop, its shelves, the diamond store and the VIP page, for a newcomer and for a
 * regular. shelf and opened turn a player, a build and an optional last tap into a path, and both
 * go through enter, which has to run before a shop screen opens. The build is carried in
 * app.canRecharge and the store's answer in the device, both of them shared state.
 */
#include "game/App.hpp"
#include "game/shop/UIShopMenu.hpp"
#include "game/shop/UIShopRachargeDiamond.hpp"
#include "game/shop/UIVip.hpp"
#include "game/shop/UiShopCategoryGoods.hpp"
#include "mox/RechargeDiamondLayer.hpp"
#include "rehearsal/screens/Features.hpp"
#include "rehearsal/screens/Showing.hpp"

// Newcomers play a build that sells no diamonds, regulars one with a store that takes their money.
enum class Build
{
    free,
    selling
};
static void enter(Client& client, const SamplePlayer& who, Build build)
{
    client.enterCity(who);
    // Written on each entry, for both builds, so a path never inherits the setting of the one
    // before.
    app.canRecharge = build == Build::selling;
    // The sample receipt is there for paths that go on to buy something.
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

// Goes through the shop's menu to one category and waits for that shelf. The [=] copies the player
// and the strings themselves, though they come in as references; the callers pass temporaries that
// are gone when the path runs.
static ScreenPath shelf(const std::string& name, const SamplePlayer& who, Build build, int category,
                        const std::string& then = {})
{
    return {name, [=](Client& client) {
                enter(client, who, build);
                client.open<UIShopMenu>({.page = {}, .target = category});
                client.awaitScreen<UiShopCategoryGoods>();
                client.pass(0.5);
                // An empty name means no tap, and the shelf is shown as it opened.
                if (!then.empty()) client.tap(then);
            }};
}

// For screens that open directly. T appears in no argument, so the caller has to name it.
template <class T>
static ScreenPath opened(const std::string& name, const SamplePlayer& who, Build build,
                         const std::string& then = {})
{
    return {name, [=](Client& client) {
                enter(client, who, build);
                client.open<T>();
                if (!then.empty()) client.tap(then);
            }};
}

// At the time of an offer that ends soon.
static void openSale(Client& client)
{
    // The clock can only be moved by a distance, so the present time is taken from the wanted one:
    // 100 seconds before it, the clock advances by 100. This happens before the city is entered,
    // so the shop opens at the time of the offer.
    client.clock().advance(static_cast<double>(engine::Clock::time({2026, 12, 24, 12, 0, 0}) -
                                               client.clock().seconds()));
    enter(client, newcomer(), Build::free);
    client.open<UIShopMenu>();
}

std::vector<ScreenPath> shopScreens()
{
    namespace Shelf = Consts::ShopGoodsType;
    // The newcomer is paired with the selling build once, for the diamond store; his other entries
    // use the free one. The last tap makes a variant of the same screen, as "part3" does for a
    // purchase.
    return {
        opened<UIShopMenu>("UIShopMenuNew", newcomer(), Build::free),
        opened<UIShopMenu>("UIShopMenu", regular(), Build::selling),
        {"UIShopMenuSale", openSale},
        shelf("UiShopEquipmentNew", newcomer(), Build::free, Shelf::Equip),
        shelf("UiShopEquipment", regular(), Build::selling, Shelf::Equip),
        shelf("UiShopItems", regular(), Build::selling, Shelf::Item),
        shelf("UiShopItemTurned", regular(), Build::selling, Shelf::Item, "detialBtn"),
        shelf("UiShopBooks", regular(), Build::selling, Shelf::SkillBook),
        shelf("UiShopGiftsNew", newcomer(), Build::free, Shelf::VIPGift, "itemPanel"),
        shelf("UiShopGifts", regular(), Build::selling, Shelf::VIPGift),
        opened<UIShopRachargeDiamond>("UIShopRachargeDiamondNew", newcomer(), Build::selling),
        opened<UIShopRachargeDiamond>("UIShopRachargeDiamond", regular(), Build::selling),
        opened<UIShopRachargeDiamond>("UIShopRachargeDiamondBuying", regular(), Build::selling,
                                      "part3"),
        opened<UIVip>("UIVipNew", newcomer(), Build::free),
        opened<UIVip>("UIVip", regular(), Build::selling),
        opened<UIVip>("UIVipHighest", player().withLevel(40).withVip(11), Build::selling),
    };
}
