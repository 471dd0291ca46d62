#pragma once

#include "game/scenes/Screen.hpp"

#include <map>

namespace define {
struct Item;
}
namespace pb {
class GoddessLoveListResponse;
}

// Presents for a goddess. Each makes her a little fonder of the player.
class UIGoddessLove : public Screen
{
public:
    explicit UIGoddessLove(int type);

    void updateGifts(const pb::GoddessLoveListResponse& reply);

private:
    struct Gift
    {
        Widget* row = nullptr;
        int item_num = 0;
    };
    void addGift(const define::Item& item);
    void showGift(int item);
    void give(int item);

    const int type_;
    std::map<int, Gift> item_list; // by their item ids
};
