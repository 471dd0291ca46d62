#pragma once

#include "game/pieces/NumberChooser.hpp"
#include "game/scenes/Screen.hpp"
#include "game/shop/shopMessage.hpp"

#include <functional>

// Asks how many of one of the shop's goods the player wants, and buys them for diamonds. Who may
// buy them at all is for its opener to know:
//     openOver(*this, make<UIShopBuyWin>(shopMessage(50001)), {.hidesOpener = false});
class UIShopBuyWin : public Screen
{
public:
    explicit UIShopBuyWin(shopMessage goods);

    // At least one, and no more than the window sells at once.
    void setGoodsNum(int number) { number_.set(number); }
    // After they were bought.
    void setCallback(std::function<void()> bought) { bought_ = std::move(bought); }

private:
    void showGoods();
    void setupTotalPrice();
    int totalPrice() const { return goods_.price() * number_.number(); }
    void buy();
    void requrestBuyGoods();
    void toChongzhi();

    shopMessage goods_;
    NumberChooser number_;
    std::function<void()> bought_ = [] {};
};
