#pragma once

#include "game/bag/BagEntry.hpp"
#include "game/bag/BagHeroes.hpp"
#include "game/bag/SellBoard.hpp"
#include "game/pieces/CellGrid.hpp"
#include "game/scenes/Screen.hpp"

// Everything that the player holds: heroes, equipment, items, skill books. The first page leads to
// a list of each, in which things are looked at, sold and used.
class UIBag : public Screen
{
public:
    // With an item, its list opens at once and a quest's pointer leads to it.
    explicit UIBag(int guideItem = 0);

    void exit() override;

private:
    struct Shelf;
    static const Shelf shelves[];

    void bindEntry(const char* button, std::function<void()> open);
    void openShelf(const Shelf& shelf);
    void showShelf(const Shelf& shelf, int guideItem = 0);
    void openHeroes();
    void showHeroes();
    void openMenu();
    void setPanelType(const char* panel, const std::string& title);

    void fillCell(Widget& cell, const BagEntry& entry);
    void touchCell(Widget& cell, const BagEntry& entry);
    void update(Widget& cell, const BagEntry& entry);
    void updateItems();
    void pointAt(const Widget& cell);

    CellGrid goods_;
    BagHeroes heroes_;
    SellBoard board_;
};
