#pragma once

#include "game/scenes/Screen.hpp"
#include "game/shop/shopMessage.hpp"

#include <functional>
#include <vector>

// How a strip for quick buying serves the screen that opens it.
struct FastBuy
{
    // Uses one piece of an item that the player has, and says when that was done.
    using Use = std::function<void(int item, Then<> used)>;

    int type = 0; // see Consts::FastGoodsTypeDefine
    Use use = {};
    std::function<void()> closed = {};
    int guideGoods = 0; // which a quest's pointer leads to
};

// What the player lacks right now, to be bought one by one for diamonds or, if there is some in the
// bag, to be used.
class UIShopFastBuy : public Screen
{
public:
    UIShopFastBuy(std::vector<shopMessage> goods, FastBuy how);

    void exit() override;
    // After something in the bag has changed.
    void updateAllItem();

private:
    struct Cell
    {
        shopMessage goods;
        Widget* widget;
        bool wanted; // a quest asks for buying it, so it is never used up here instead
    };
    void arrange(std::vector<shopMessage> goods);
    void setupItemPanel(Cell& cell);
    void updateItem(const Cell& cell);
    void buy(const shopMessage& goods);
    void use(const shopMessage& goods);
    void addGuidePanel();

    FastBuy how_;
    std::vector<Cell> cells_;
};

// Asks the server what there is of a kind, and opens the strip over a screen. If there is nothing,
// or the server refuses, nothing opens.
void addFastBuy(Screen& opener, FastBuy how);

// What most strips of energy do with it.
void useEnergy(int item, Then<> used);
