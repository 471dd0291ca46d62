#pragma once

#include "game/shop/shopMessage.hpp"

#include <map>

// The shelf that the server showed last, by the goods' ids.
class shopMain
{
public:
    // Takes any of the server's lists of goods in place of what was here.
    template <class List>
    void recieveRsp(const List& reply)
    {
        goods_.clear();
        if constexpr (requires { reply.equip_list(); })
            for (const auto& offer : reply.equip_list()) put(offer.equip_id(), offer);
        if constexpr (requires { reply.item_list(); })
            for (const auto& offer : reply.item_list()) put(offer.item_id(), offer);
    }
    const std::map<int, shopMessage>& getGoods() const { return goods_; }

private:
    // What this client doesn't know can't be shown.
    template <class Offer>
    void put(int id, const Offer& offer)
    {
        if (shopMessage::isKnown(id)) goods_.insert_or_assign(id, shopMessage(offer));
    }

    std::map<int, shopMessage> goods_;
};
