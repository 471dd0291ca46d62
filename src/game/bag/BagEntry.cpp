/*
 * Gives equipment, items and skill books one common form for the bag. An entry keeps ids and a few
 * values from the moment it was listed, while count, price and whether it can be sold are looked
 * up at each call. An entry can therefore outlive its thing: it then has none left and can't be
 * sold.
 */
#include "game/bag/BagEntry.hpp"

#include "game/App.hpp"
#include "game/player/GameData.hpp"
#include "game/player/PlayerInfo.hpp"

// The record of a stack, while there is one.
static const ItemInfo* stackOf(const BagEntry& entry)
{
    return entry.kind == BagEntry::Kind::skill ? app.player().getSkillBookItem(entry.id)
                                               : app.player().getItem(entry.id);
}

std::vector<BagEntry> BagEntry::list(Kind kind)
{
    std::vector<BagEntry> entries;
    if (kind == Kind::equip) {
        for (const EquipInfo* const piece : app.player().getEquipListSort())
            entries.push_back({.kind = kind,
                               .id = piece->equip_id,
                               .type = piece->bag_item_type,
                               .sid = piece->sid,
                               .level = piece->level});
        return entries;
    }
    for (const auto& [id, stack] :
         kind == Kind::skill ? app.player().getSkillBookList() : app.player().getItemList())
        entries.push_back({.kind = kind, .id = id, .type = stack.bag_item_type, .sid = {}});
    return entries;
}

Goods BagEntry::goods() const
{
    return kind == Kind::equip ? Goods::equip(id) : Goods::item(id, left());
}

int BagEntry::left() const
{
    // Pieces of the same definition share an id, so sid has to tell whether this very one is still
    // there.
    if (kind == Kind::equip) return app.player().getEquip(sid) ? 1 : 0;
    const ItemInfo* const stack = stackOf(*this);
    return stack ? stack->num : 0;
}

int BagEntry::price() const
{
    // Equipment is priced through the piece itself, so one that is gone costs 0. A stack is priced
    // by its definition, whether or not any are left.
    if (kind == Kind::equip) {
        const EquipInfo* const piece = app.player().getEquip(sid);
        const auto* const row = piece ? piece->getDefineStrenthenByID() : nullptr;
        return row ? row->sell_price : 0;
    }
    const define::Item* const row = app.GameData->items.find(id);
    return row ? row->sell_coin : 0;
}

bool BagEntry::canSell() const
{
    if (kind == Kind::equip) {
        const EquipInfo* const piece = app.player().getEquip(sid);
        return piece && piece->can_sell;
    }
    const ItemInfo* const stack = stackOf(*this);
    return stack && stack->can_sell;
}

bool BagEntry::canUse() const
{
    // For equipment and skill books the row stays null, so they can't be used from here. How many
    // are left plays no part.
    const define::Item* const row = kind == Kind::item ? app.GameData->items.find(id) : nullptr;
    return row && !row->use_setting.empty();
}
