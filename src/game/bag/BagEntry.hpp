#pragma once

#include "game/pieces/Goods.hpp"

#include <string>
#include <vector>

// One thing in the bag: a piece of equipment, or a stack of items or skill books.
struct BagEntry
{
    enum class Kind
    {
        equip,
        item,
        skill
    };
    Kind kind = Kind::item;
    int id = 0;      // of its definition
    int type = 0;    // of an item, see Consts::FastGoodsTypeDefine
    std::string sid; // of the very piece of equipment
    int level = 0;

    // As the bag shows them: the best equipment first, all else by its ids.
    static std::vector<BagEntry> list(Kind kind);

    Goods goods() const;
    int left() const; // how many there are now
    int price() const;
    bool canSell() const;
    bool canUse() const;
};
