/*
 * Keeps the souls laid in the slots for one star upgrade and works out chance and price from them.
 * Souls go in through place, by hand or from akeyFill, and left subtracts them from what the
 * StarManager lists. Chance and diamonds both rest on starUpPercent, so they follow each change of
 * the slots.
 */
#include "game/heroes/PlacedSouls.hpp"

#include "game/App.hpp"
#include "game/player/GameData.hpp"
#include "rules/Limits.hpp"

#include <algorithm>
#include <cmath>
#include <tuple>

// slots_ is sized from row_, so row_ has to be declared before it. From limit::heroStar on there
// is no row and hence no slot; full is then true, and starUpPercent never reaches row_.
PlacedSouls::PlacedSouls(int star)
    : star_(star),
      row_(star < limit::heroStar ? &app.GameData->starUpgrades.get(star) : nullptr),
      slots_(row_ ? static_cast<std::size_t>(row_->soul_slot) : 0)
{}

int PlacedSouls::soul_capcity() const
{
    return row_ ? row_->soul_capcity : 0;
}

const std::optional<PlacedSouls::Soul>& PlacedSouls::at(int slot) const
{
    return slots_.at(static_cast<std::size_t>(slot));
}

bool PlacedSouls::full() const
{
    return std::ranges::all_of(slots_, [](const auto& slot) { return slot.has_value(); });
}

bool PlacedSouls::holds(int item) const
{
    return std::ranges::any_of(
        slots_, [item](const auto& slot) { return slot && slot->item.item_id == item; });
}

void PlacedSouls::place(const Soul& soul)
{
    const auto free = std::ranges::find_if(slots_, [](const auto& slot) { return !slot; });
    if (free == slots_.end()) return;
    *free = soul;
    (*free)->item.num = std::min(soul.item.num, soul_capcity());
}

void PlacedSouls::takeOut(int slot)
{
    slots_.at(static_cast<std::size_t>(slot)).reset();
}

void PlacedSouls::akeyFill()
{
    // left gives a list of its own, so place may change the slots during the loop. Once they are
    // full, place ignores the rest.
    for (const Soul& soul : left())
        if (soul.init_star <= star_ && !holds(soul.item.item_id)) place(soul);
}

std::vector<PlacedSouls::Soul> PlacedSouls::left() const
{
    std::vector<Soul> souls;
    // Of 30 held with 20 placed, 10 are left; a kind that is placed whole drops out.
    for (const auto& [item, held] : app.GameSession->getStarManager().getDebriLists()) {
        Soul soul = held;
        for (const auto& slot : slots_)
            if (slot && slot->item.item_id == item) soul.item.num -= slot->item.num;
        if (soul.item.num > 0) souls.push_back(soul);
    }
    std::ranges::stable_sort(
        souls, {}, [](const Soul& soul) { return std::tuple(-soul.init_star, -soul.item.num); });
    return souls;
}

// Summed up in the order of the slots, as the server does it: any other comes out a hair different,
// and so would the price.
double PlacedSouls::starUpPercent() const
{
    double percent = 0;
    for (const auto& slot : slots_)
        if (slot) percent += row_->soul(slot->init_star) * slot->item.num;
    return percent;
}

int PlacedSouls::probability() const
{
    return static_cast<int>(StarManager::round(starUpPercent()));
}

int PlacedSouls::cashNum() const
{
    if (!row_) return 0;
    // The cap at 100 keeps too many souls from pressing the price below fixed_cash. At 59 percent,
    // with fixed_cash 50 and centile_value 2.5, 41 are missing and 152.5 becomes 153.
    const double missing = StarManager::round(100 - std::min(starUpPercent(), 100.));
    return static_cast<int>(std::ceil(row_->fixed_cash + row_->centile_value * missing));
}

int PlacedSouls::coinNum() const
{
    return row_ ? row_->coin_cost : 0;
}

std::vector<ItemInfo> PlacedSouls::items() const
{
    std::vector<ItemInfo> items;
    for (const auto& slot : slots_)
        if (slot) items.push_back(slot->item);
    return items;
}
