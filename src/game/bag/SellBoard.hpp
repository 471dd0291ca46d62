#pragma once

#include "engine/Then.hpp"
#include "game/bag/BagEntry.hpp"
#include "game/pieces/NumberChooser.hpp"

// The board on which something from the bag is sold or used. What can be sold can't be used here.
class SellBoard
{
public:
    // The panel outlives this.
    explicit SellBoard(engine::Widget& panel);
    SellBoard(const SellBoard&) = delete;

    // `done` is called after a sale or a use.
    void open(const BagEntry& entry, engine::Then<> done);
    void close();
    const BagEntry& entry() const { return entry_; }

private:
    void showPrice();
    bool mayRaise(int next);
    void sell();
    void use();

    engine::Widget& panel_;
    NumberChooser count_;
    BagEntry entry_;
    engine::Then<> done_;
};
