#pragma once

#include <string>

// What screens show of an item or a piece of equipment that can be won.
struct RewardRow
{
    int id = 0;
    int quality = 0; // of equipment; 0 for an item
    std::string name;
    std::string icon;
    std::string description;

    bool isEquip() const { return quality > 0; }
};
