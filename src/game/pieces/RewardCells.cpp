/*
 * Walks the numbered cells of a layout until a lookup fails, so the layout and not the number of
 * rewards ends the loop, and a gap in the numbering stops it early.
 */
#include "game/pieces/RewardCells.hpp"

#include "game/scenes/Opening.hpp"
#include "game/scenes/networkconnections.hpp"

#include <fmt/format.h>

void showRewards(Widget& place, std::string_view cells, std::span<const Goods> rewards,
                 Screen* tipsOver, std::function<void()> tapped)
{
    for (std::size_t i = 0;; ++i) {
        auto* const cell = place.find<Widget>(fmt::format(fmt::runtime(cells), i + 1));
        if (!cell) return;
        cell->setVisible(i < rewards.size());
        // Goes on instead of returning, since later cells have to be hidden too.
        if (i >= rewards.size()) continue;
        const Goods& goods = rewards[i];
        showGoods(*cell, goods);
        if (!tipsOver) continue;
        cell->setTouchEnabled(true);
        // The screen is kept as a pointer and has to be there for as long as the cell can be
        // tapped.
        cell->onTap([tipsOver, tapped, name = goods.name, description = goods.description] {
            if (tapped) tapped();
            openOver(*tipsOver, networkconnections::itemTip(name, description),
                     {.hidesOpener = false});
        });
    }
}
