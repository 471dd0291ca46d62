#pragma once

#include "engine/Widget.hpp"

#include <functional>
#include <string>

namespace engine {

// The window in which diamonds are bought, hidden until there is a pack to show. The game opens an
// order when the player agrees; then the device's store takes the money.
class RechargeDiamondLayer : public Widget
{
public:
    RechargeDiamondLayer();

    void refreshUI(const std::string& id, int pack_level, int price, int amount,
                   const std::string& name);
    // Pays for the pack that is shown.
    void IOS_ToBuy();

    // The player has agreed to this pack at this price, in yuan.
    std::function<void(RechargeDiamondLayer&, const std::string& id, int price,
                       const std::string& name)>
        requestToPurchase;
    // The store has been paid. This is called even if the window has gone meanwhile.
    std::function<void(const std::string& receipt)> reuqestToRecipt;

private:
    std::string id_;
    std::string name_;
    int price_ = 0;
};

} // namespace engine
