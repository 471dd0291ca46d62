#pragma once

#include "game/pieces/CellGrid.hpp"
#include "game/scenes/Screen.hpp"

// The garden with a card for each goddess: those that can be called first, then those that have
// come, then those whose toys are still missing.
class UIGoddess : public Screen
{
public:
    UIGoddess();

    void updateViewData();
    void show() override;

private:
    void showCard(Widget& card, int type);
    void openPage(int type);

    CellGrid cards_;
};
