#pragma once

#include "game/common/PublicApi.hpp"

#include <string>

namespace pb {
class ProductPurchaseResponse;
} // namespace pb
struct Purchase;

namespace PublicApi {

// --- Diamonds for money
void sendToRechargeDiamond(Then<bool> then);
// Opens an order for a pack at this many yuan. The store may be paid once there is a yes.
void sendToPurchaseDiamond(int id, int rmb_num, Then<const pb::ProductPurchaseResponse&> then);
// Has the server look at the store's receipt for an order. It is kept on this device until the
// server has decided; that of another player waits until he is back, and `then` hears nothing.
void sendToPurchaseValidate(const Purchase& order, const std::string& receipt,
                            Then<bool> then = {});

} // namespace PublicApi
