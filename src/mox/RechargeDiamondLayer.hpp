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
    // Has the store take the money for the pack that is shown. From then on nothing can be bought
    // here until a pack is chosen anew. The receipt comes even if the window has gone meanwhile.
    void IOS_ToBuy(std::function<void(const std::string& receipt)> reuqestToRecipt);
    bool asksStore() const { return asksStore_; }

    // The player has agreed to the pack that is shown, at this price in yuan.
    std::function<void(const std::string& id, int price, const std::string& name)>
        requestToPurchase;

private:
    void setAsksStore(bool asks);

    std::string id_;
    std::string name_;
    int price_ = 0;
    bool asksStore_ = false;
};

} // namespace engine
