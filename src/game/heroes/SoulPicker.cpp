/*
 * Shows a list of souls on pages of nine cells and hands the one that is touched to the callback
 * given at the start. Cells are bound to their index once, when their page is made, and look the
 * soul up in souls_ when touched. So show can exchange the list without binding anything again.
 */
#include "game/heroes/SoulPicker.hpp"

#include "engine/Label.hpp"
#include "game/pieces/Goods.hpp"
#include "game/pieces/HeroCell.hpp"
#include "rules/Limits.hpp"

#include <fmt/format.h>

static constexpr int pageCells = 9;
static constexpr float soulDotSpacing = 50;

void showSoul(Widget& cell, const PlacedSouls::Soul& soul, int most)
{
    const Goods goods = Goods::item(soul.item.item_id);
    showGoods(cell.get<Widget>("soul_icon"), goods);
    cell.get<Label>("cell_count").setText(fmt::format("{}/{}", soul.item.num, most));
    cell.get<Label>("soul_name").setText(goods.name);
    showStars(cell, soul.init_star);
}

SoulPicker::SoulPicker(Screen& screen, std::function<void(const PlacedSouls::Soul&)> chosen)
    : pages_(screen.get<PageView>("PageView_667")),
      paging_(pages_, screen.get<Widget>("slave_debri_list_paging"), soulDotSpacing),
      chosen_(std::move(chosen))
{
    bind(0);
}

// Index 13 is soul_5 on page 1.
Widget& SoulPicker::cell(int index) const
{
    return pages_.item(index / pageCells)
        .get<Widget>(fmt::format("soul_{}", index % pageCells + 1));
}

void SoulPicker::bind(int page)
{
    for (int i = page * pageCells; i < (page + 1) * pageCells; ++i) {
        Widget& cell = this->cell(i);
        cell.onTap([this, i] { chosen_(souls_.at(static_cast<std::size_t>(i))); });
        Node& light = cell.get("Image_selected");
        // Lit only while the finger is down; the end of the touch puts the light out, however it
        // ends.
        cell.onPress([&light](Press press, const Touch&) {
            light.setVisible(press == Press::began || press == Press::moved);
        });
    }
}

// There is always a place for one more, and pages that were needed once stay.
void SoulPicker::show(std::vector<PlacedSouls::Soul> souls)
{
    souls_ = std::move(souls);
    const auto count = static_cast<int>(souls_.size());
    // 8 souls fit on one page, but 9 already bring a second, with its first cell free.
    while (pages_.count() <= count / pageCells) {
        // The new page needs its own bind, so that its cells answer with their own indexes: page 1
        // has 9 to 17.
        pages_.push(copy(pages_.item(0)));
        bind(pages_.count() - 1);
    }
    paging_.update();
    // Also covers the pages left over from a longer list, whose cells have no soul in souls_ now.
    for (int i = 0; i < pages_.count() * pageCells; ++i) {
        cell(i).setVisible(i < count);
        if (i < count) showSoul(cell(i), souls_[static_cast<std::size_t>(i)], limit::stack);
    }
}
