#pragma once

#include "game/arena/scoreItem.hpp"
#include "game/pieces/CellGrid.hpp"
#include "game/scenes/Screen.hpp"

#include <vector>

// Sells goods for what was earned in the arena.
class UIArenaScoreShop : public Screen
{
public:
    UIArenaScoreShop();

    void update();

private:
    void fill(Widget& cell, const ScoreGoods& goods);
    void buy(const ScoreGoods& goods);
    void showAffordable(Widget& cell, const ScoreGoods& goods);
    void showScore();

    std::vector<ScoreGoods> goods_; // items before equipment
    std::shared_ptr<Widget> cell_;
    CellGrid grid_;
};
