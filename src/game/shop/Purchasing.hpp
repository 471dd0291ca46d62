#pragma once

#include "engine/Then.hpp"

namespace define {
struct Iap;
}
namespace engine {
class Widget;
}

// Opens the window in which a pack of diamonds is bought, over a screen or a panel that sells it.
// From there on everything goes by itself: the order, the store's payment, the receipt. `bought` is
// told once the pack is in the player's records, if whoever waits for it is still there.
//     clickToRecharge(*this, pack, {this, [this] { exit(); }});
// Builds that sell nothing say so.
void clickToRecharge(engine::Widget& place, const define::Iap& pack, engine::Then<> bought = {});
