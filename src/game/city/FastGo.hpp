#pragma once

#include "game/pieces/CellGrid.hpp"
#include "game/scenes/Screen.hpp"

#include <vector>

struct Errand;
struct Goods;
struct ItemWay;
class PlayerChapterInfo;

// Where to get this? Shows an item, the soul of a hero or the player's experience with every way to
// more of it, and a button that goes there. What the player can't do yet is listed as well.
class FastGo : public Screen
{
public:
    FastGo(const Goods& what, const char* title);

    // Asks how far the player is on every stage that may drop something, one chapter at a time.
    void getSectionInfoFromServer(Then<bool> done);
    void updateWayList(const std::vector<ItemWay>& ways);

private:
    void askOn();
    void go(const ItemWay& way);

    CellGrid rows_;
    std::vector<const PlayerChapterInfo*> chapters_; // still to be asked for, the last one first
    std::vector<int> cities_;                        // of hell, as well
    Then<bool> done_;
};

// For the item that is the errand's target, or without one for experience.
void openFastGo(Screen& opener, const Errand& errand);
