#pragma once

#include <map>

namespace pb {
class ProductListResponse;
}

// The packs of diamonds that are sold for money.
class diamondRecharge
{
public:
    // Their ids by their levels. One that is no longer offered stays.
    std::map<int, int> diamondGoodsList;

    void revieveDiamondGoods(const pb::ProductListResponse& reply);
};
