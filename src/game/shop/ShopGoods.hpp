#pragma once

#include "engine/Widget.hpp"
#include "game/pieces/Goods.hpp"

class shopMessage;

// Goods of the shop, as the rest of the game shows them.
Goods goodsOf(const shopMessage& goods);

// Fills a copy of the fragment "shop_price": what goods cost right now and, while they are cheaper,
// what they cost otherwise.
void showPrice(engine::Widget& price, const shopMessage& goods);
