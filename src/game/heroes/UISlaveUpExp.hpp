/*
 * Keeps the chosen potion in item_id_ and its number in item_num_, and calls used_ once the server
 * has agreed.
 */
#pragma once

#include "game/pieces/NumberChooser.hpp"
#include "game/scenes/Screen.hpp"

// Feeds one hero experience from the bag.
class UISlaveUpExp : public Screen
{
public:
    UISlaveUpExp(int card_type, Then<> used);

private:
    Widget& card(int potion) const;
    void addCard(int potion);
    void choose(int potion);
    void use();

    int card_type_;
    Then<> used_;
    NumberChooser item_num_;
    int item_id_ = 0;
};
