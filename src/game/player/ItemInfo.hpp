#pragma once

// A stack of something in the bag: an item, or skill books and their fragments.
struct ItemInfo
{
    int item_id = 0;
    int bag_item_type = 0; // see Consts::FastGoodsTypeDefine
    int num = 0;
    int can_sell = 0;

    // From any of the server's records of a stack.
    template <class Stack>
    void update(const Stack& source)
    {
        item_id = source.item_id();
        bag_item_type = source.bag_item_type();
        num = source.num();
        can_sell = source.can_sell();
    }

    int getItemType() const { return bag_item_type; }
    int getItemNum() const { return num; }
    void setItemNum(int to) { num = to; }
};

using SkillBookInfo = ItemInfo;
