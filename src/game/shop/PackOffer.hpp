#pragma once

#include "rules/Goods.hpp"

namespace define {
struct Iap;
}

// What a pack of diamonds costs and holds just now, after whatever its promotion makes of it.
struct PackOffer
{
    // Levels of packs that are something else than diamonds.
    static constexpr int smallPack = pack::small; // goods for one yuan, sold once
    static constexpr int monthCard = pack::monthCard;

    explicit PackOffer(const define::Iap& pack);

    int price = 0;    // yuan
    int amount = 0;   // diamonds; none in packs that hold other goods
    int original = 0; // of these, without the promotion
    int present() const { return amount - original; }
};

// The kinds of promotion, as definitions count them.
namespace PromoWay {
enum Value
{
    none,
    discount,
    more,
    present,
    firstMultiple
};
}
