/*
 * Looks up an item's row and lets its type decide which store is read, added to or taken from. The
 * three public functions branch alike, so a type that moves to another store has to move in each
 * of them, or what is given can't be found or spent.
 */
#include "game/player/Belongings.hpp"

#include "ItemRecords.pb.h"
#include "game/App.hpp"
#include "game/player/GameData.hpp"
#include "game/player/PlayerInfo.hpp"
#include "game/player/StarManager.hpp"

#include <fmt/format.h>

#include <algorithm>
#include <array>

using Kind = pb::DefineItemPB;

static StarManager& stars()
{
    return app.GameSession->getStarManager();
}

// Takes the new total and not a change, so callers work out the sum from materialNum() first.
static void setToys(int item, int num)
{
    pb::MaterialInfo toys;
    toys.set_id(item);
    toys.set_num(num);
    app.player().setMaterialList(std::array{toys});
}

int held(int item)
{
    const define::Item* const row = app.GameData->items.find(item);
    // An item without a row is treated as type 0, so that an answer still comes.
    switch (row ? row->type : 0) {
    case Kind::TYPE_CARD_FRAG: {
        const auto* const soul = stars().getDebriList(item);
        return soul ? soul->item.num : 0;
    }
    case Kind::TYPE_SKILLBOOK_FRAG:
    case Kind::TYPE_SKILLBOOK: {
        const SkillBookInfo* const book = app.player().getSkillBookItem(item);
        return book ? book->num : 0;
    }
    case Kind::TYPE_TOY: return app.player().materialNum(item);
    default: return app.player().itemNum(item);
    }
}

bool give(int item, int num)
{
    const define::Item* const row = app.GameData->items.find(item);
    if (!row) {
        fmt::print("there is no item {}\n", item);
        // Still true, as false tells the caller that the list of souls isn't there, which fetching
        // could mend.
        return true;
    }
    const ItemInfo stack{item, row->type, num, row->can_sell};
    switch (row->type) {
    case Kind::TYPE_CARD_FRAG:
        // An empty list can't be told from one that wasn't fetched, so nothing is added and the
        // caller hears of it.
        if (stars().getDebriLists().empty()) return false;
        stars().addDebriNum({0, {item, row->type, num, 1}});
        break;
    case Kind::TYPE_SKILLBOOK_FRAG:
    case Kind::TYPE_SKILLBOOK: app.player().addSkillBook(stack); break;
    case Kind::TYPE_TOY: setToys(item, app.player().materialNum(item) + num); break;
    default: app.player().addItem(stack);
    }
    return true;
}

void spendItem(int item, int num)
{
    const define::Item* const row = app.GameData->items.find(item);
    // A negative number would add toys instead of taking them.
    if (!row || num <= 0) return;
    switch (row->type) {
    case Kind::TYPE_CARD_FRAG: stars().removeDebriNum(item, num); return;
    case Kind::TYPE_SKILLBOOK_FRAG:
    case Kind::TYPE_SKILLBOOK: app.player().removeSkillBookItem(item, num); return;
    // Stops at 0: with 5 held and 7 spent, 0 is stored.
    case Kind::TYPE_TOY: return setToys(item, std::max(app.player().materialNum(item) - num, 0));
    default: app.player().decItem(item, num);
    }
}
