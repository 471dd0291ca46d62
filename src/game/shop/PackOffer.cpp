/*
 * Works out once, when a PackOffer is built, what a pack costs and holds.
 */
#include "game/shop/PackOffer.hpp"

#include "rules/definitions/Iap.hpp"

#include <cmath>

static int diamondsIn(const define::Iap& pack)
{
    switch (pack.promo_way) {
    case PromoWay::none:
    case PromoWay::discount: return pack.original_amount;
    case PromoWay::more: return pack.new_amount;
    case PromoWay::present: return pack.original_amount + pack.present_amount;
    case PromoWay::firstMultiple: return pack.original_amount * pack.first_multiple;
    default: return 0;
    }
}

// Only a discount changes the price; other promotions change the diamonds: 60 with a
// first_multiple of 2 become 120.
static double priceOf(const define::Iap& pack)
{
    return pack.promo_way == PromoWay::discount ? pack.new_price : pack.original_price;
}

// Prices become whole yuan, so 5.99 counts as 6.
PackOffer::PackOffer(const define::Iap& pack)
    : price(static_cast<int>(std::lround(priceOf(pack)))),
      amount(diamondsIn(pack)),
      original(pack.original_amount)
{}
