#pragma once

#include "game/pieces/NumberChooser.hpp"
#include "game/scenes/Screen.hpp"

#include <vector>

class CardInfo;

// Feeds experience from the bag to a hero, and shows beforehand how far it will get.
class UIBagExp : public Screen
{
public:
    // `used` is called after each use.
    UIBagExp(int item, Then<> used);

private:
    enum class Order
    {
        level,
        star
    };
    void initSlave();
    void sortSlave();
    void updateSlave(int selected = 0);
    void showCell(int place);
    void select(int place);
    void calExpAndLevel();
    void turnPage(int way);
    void changeOrder();
    void use();

    const CardInfo* heroAt(int place) const;
    const CardInfo& hero() const { return *heroAt(selected_); }
    Widget& cell(int place) const;

    int item_id_;
    int effect_value_; // the experience in one piece
    Then<> used_;
    NumberChooser exp_num_;
    Order states_ = Order::level;
    std::vector<int> slave_list_; // card types, the main hero's first
    int page_index_ = 0;
    int selected_ = 0; // the cell on this page
};
