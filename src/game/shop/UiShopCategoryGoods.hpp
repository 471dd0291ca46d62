#pragma once

#include "game/pieces/CellGrid.hpp"
#include "game/scenes/Screen.hpp"
#include "game/shop/shopMessage.hpp"

#include <vector>

// One of the shop's shelves.
class UiShopCategoryGoods : public Screen
{
public:
    UiShopCategoryGoods(int category, Then<int> bought);

    // Fills it with what the server has shown last.
    void showShelf();

private:
    void fillCell(Widget& cell, shopMessage& goods);
    void updateCell(Widget& cell, const shopMessage& goods);
    void countDown();
    void restrictWayBuy(Widget& cell, shopMessage& goods);
    void askToRecharge();
    void openBuyWindow(Widget& cell, shopMessage& goods);

    const Then<int> bought_;
    std::vector<shopMessage> shopMessages_;
    CellGrid itemPanels_;
};

// Over the shop's menu, which hears of what was bought. A shelf that the server refuses is empty.
void openShelf(Screen& menu, int category, Then<int> bought);
