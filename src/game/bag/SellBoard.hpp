#pragma once

#include "game/bag/BagEntry.hpp"
#include "game/pieces/NumberChooser.hpp"

#include <functional>

namespace pb {
class BagItemUseResponse;
}

// The board on which something from the bag is sold or used. What can be sold can't be used here.
class SellBoard
{
public:
    // The panel outlives this.
    explicit SellBoard(engine::Widget& panel);
    SellBoard(const SellBoard&) = delete;

    // Whoever waits hears of a sale or a use as long as the thing's cell is there.
    void open(const BagEntry& entry, const engine::Widget& cell, std::function<void()> done);
    void close();

private:
    void showPrice();
    bool mayRaise(int next);
    void sell();
    void use();

    engine::Widget& panel_;
    NumberChooser count_;
    BagEntry entry_;
    const engine::Widget* cell_ = nullptr;
    std::function<void()> done_;
};
