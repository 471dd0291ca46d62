#pragma once

#include "game/player/ItemInfo.hpp"

// Adds items to the bag and takes them out, for rewards and prices. The server has agreed already.
class PlayerItemManager
{
public:
    ItemInfo* getItem(int item) const;
    int hasItem(int item) const; // how many
    // Nothing happens where there are too few.
    bool deleteItem(int item, int num);
    void addItem(int item, int num);
};
