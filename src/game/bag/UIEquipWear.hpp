#pragma once

#include "game/pieces/CellGrid.hpp"
#include "game/scenes/Screen.hpp"

class CardInfo;

// Offers what fits one place of a hero, and puts on what is chosen.
class UIEquipWear : public Screen
{
public:
    UIEquipWear(const CardInfo& hero, int type, Then<> worn);

    void exit() override;

private:
    void wear(const std::string& sid);

    CellGrid cells_;
    int card_type_;
    Then<> worn_;
};

// Opens it, unless there is nothing to offer.
void openEquipWear(Screen& opener, const CardInfo& hero, int type, Then<> worn);
