#pragma once

namespace define {
struct Iap;
}
namespace engine {
class Widget;
}

// Opens the window in which a pack of diamonds is bought, over a screen or a panel that sells it.
// From there on everything goes by itself: the order, the store's payment, the receipt. Whoever
// waits for the pack looks at the player's records. Builds that sell nothing say so.
void clickToRecharge(engine::Widget& place, const define::Iap& pack);
