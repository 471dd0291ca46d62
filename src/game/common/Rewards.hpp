#pragma once

#include <string>

// One line of what the player has got.
struct RewardLine
{
    std::string name;
    int count = 0;
};

// An icon for something in the bag. Souls of heroes show the hero, with a mark over it.
struct GoodsIcon
{
    std::string picture;
    bool soul = false;
};
