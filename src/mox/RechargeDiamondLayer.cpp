/*
 * Shows one pack of diamonds and starts its purchase in two steps. refreshUI fills in the pack,
 * the buy button hands it to requestToPurchase, and the owner of that callback can then call
 * IOS_ToBuy to let the store take the money. The pack stays in id_, name_ and price_ between these
 * steps.
 */
#include "mox/RechargeDiamondLayer.hpp"

#include "engine/Button.hpp"
#include "engine/Label.hpp"
#include "engine/Loop.hpp"
#include "mox/Mox.hpp"

#include <fmt/format.h>

namespace engine {

RechargeDiamondLayer::RechargeDiamondLayer()
{
    setSize(design);
    setVisible(false);
    setName("purchase");
    add(loop().layouts.load("RechargeDiamondLayer.ExportJson"));
    get<Button>("close").onTap([this] { setVisible(false); });
    get<Button>("buy").onTap([this] {
        if (requestToPurchase) requestToPurchase(id_, price_, name_);
    });
}

void RechargeDiamondLayer::refreshUI(const std::string& id, int /*pack_level*/, int price,
                                     int amount, const std::string& name)
{
    id_ = id;
    name_ = name;
    price_ = price;
    // Frees the buy button again, which IOS_ToBuy had locked for the pack before.
    setAsksStore(false);
    get<Label>("title").setText(name);
    auto& diamonds = get<Label>("amount");
    diamonds.setText(fmt::format("x{}", amount));
    diamonds.setVisible(amount > 0); // some packs hold other things
    get<Label>("price").setText(fmt::format("{}元", price));
}

void RechargeDiamondLayer::setAsksStore(bool asks)
{
    asksStore_ = asks;
    auto& buy = get<Button>("buy");
    buy.setEnabled(!asks);
    buy.setLook(asks ? Look::grey : Look::plain);
}

void RechargeDiamondLayer::IOS_ToBuy(
    std::function<void(const std::string& receipt)> reuqestToRecipt)
{
    // A second call while the store is being asked must not start a second payment.
    if (asksStore_) return;
    setAsksStore(true);
    mox().Store->buy(id_, {forever, std::move(reuqestToRecipt)});
}

} // namespace engine
