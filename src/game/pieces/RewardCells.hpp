#pragma once

#include "game/pieces/Goods.hpp"

#include <functional>
#include <span>
#include <string_view>

class Screen;

// Shows rewards in the cells that a layout has for them: copies of the fragment "cell", called
// "loot_1" and so on for the pattern "loot_{}". Cells that are left over are hidden, and rewards
// without a cell are left out. With a screen for it, a tap on a cell says what the thing is;
// `tapped` hears of it first.
void showRewards(engine::Widget& place, std::string_view cells, std::span<const Goods> rewards,
                 Screen* tipsOver = nullptr, std::function<void()> tapped = {});
