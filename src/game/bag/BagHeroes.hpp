#pragma once

#include "game/pieces/CellGrid.hpp"
#include "game/scenes/Screen.hpp"

class CardInfo;
struct MissingHero;

// The bag's page of heroes: the player's own in front, then who has joined, then who still could.
class BagHeroes
{
public:
    explicit BagHeroes(Screen& bag);

    void show();
    void stop() { grid_.stop(); }

private:
    void showMain();
    void showOwn(Widget& cell, const CardInfo& hero);
    void showMissing(Widget& cell, const MissingHero& hero);
    void openPage(Widget& cell, int role);

    Screen& bag_;
    CellGrid grid_;
};
