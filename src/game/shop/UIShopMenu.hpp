#pragma once

#include "game/pieces/Paging.hpp"
#include "game/scenes/Screen.hpp"
#include "game/shop/shopMessage.hpp"

#include <vector>

struct Errand;

// The shop's first page: what is on offer, one after the other, and the doors to its four shelves.
class UIShopMenu : public Screen
{
public:
    UIShopMenu();

    // Fills the carousel with the shelf that the server has shown last.
    void showOffers();
    // Opens one of the shelves, Consts::ShopGoodsType.
    void clickToCategoryGoods(int category);
    void show() override;

private:
    void bindShelf(const char* panel, int category);

    void fillPage(Widget& page, shopMessage& goods);
    void updateOffer();
    void turnByItself();

    void buy(shopMessage& goods);
    void buyGift(shopMessage& goods);

    PageView& pages_;
    Paging paging_;
    std::vector<shopMessage> shopMessages_; // a page for each
    TimerHandle turning_;
};

// For a shelf, opens that one at once.
void openShop(Screen& opener, const Errand& errand);
