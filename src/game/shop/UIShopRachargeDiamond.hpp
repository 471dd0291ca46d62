#pragma once

#include "game/scenes/Screen.hpp"

namespace define {
struct Iap;
}
struct Errand;
struct PackOffer;

// Sells diamonds for money, and shows how far it is to the next VIP level.
class UIShopRachargeDiamond : public Screen
{
public:
    UIShopRachargeDiamond();

    // Fills the slots with the packs that are known. Tells whether there is any.
    bool showPacks();

private:
    void refreshMoney();
    void setupSingleItem(int slot, const define::Iap& pack);
    void showPromotion(int slot, const define::Iap& pack, const PackOffer& offer);
    void setupVIPInformation();
    void openVip();
    void openShop();

    Widget& part(const char* name, int slot) const;

    int recharged_; // when the screen was drawn last, in yuan
};

// After a refused list there are still the packs that were known before.
void openRechargeDiamond(Screen& opener, const Errand& errand);
