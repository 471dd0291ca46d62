/*
 * Changes what a player owns directly in his account. Paying and taking check first and refuse by
 * throwing, so a single payment is made whole or not at all. Rewards all come in through
 * giveWhatFits; give only stands before it and refuses what would be cut short. Equipment and
 * runes draw their sids from one counter of the player, and bag() builds the client's view from
 * the same account.
 */
#include "server/Belongings.hpp"

#include "ItemRecords.pb.h"
#include "rules/Limits.hpp"
#include "server/activity.hpp"
#include "server/heroes.hpp"

#include <algorithm>
#include <limits>

namespace server {

namespace {

using Line = pb::DefineRewardItem;
using Kind = pb::DefineItemPB;

// A purse that is full stays full.
int addTo(int purse, int num)
{
    constexpr int most = std::numeric_limits<int>::max();
    // Compares with most - num because the sum itself could overflow: with 2147483600 in the purse
    // and 100 to add, the limit is 2147483547 and the purse ends at the maximum. This needs a num
    // that isn't negative.
    return purse > most - num ? most : purse + num;
}

bool isBook(int type)
{
    return type == Kind::TYPE_SKILLBOOK || type == Kind::TYPE_SKILLBOOK_FRAG;
}

// Souls and toys have lists of their own, with the heroes and the goddesses.
bool isInBag(int type)
{
    return type != Kind::TYPE_CARD_FRAG && type != Kind::TYPE_TOY;
}

template <class Part>
void addStack(Part& part, const define::Item& item, int num)
{
    auto& stack = *part.add_lists();
    stack.set_item_id(item.item_id);
    stack.set_num(num);
    stack.set_can_sell(item.can_sell);
    stack.set_bag_item_type(item.type);
    // Counted anew after each stack, so the number of cells always matches the list.
    part.set_cell_num(part.lists_size());
}

} // namespace

void Belongings::payCoin(int coins)
{
    // A negative price would pass the next check and add coins.
    require(coins >= 0, 1001);
    require(player_.info().coin() >= coins, 7115);
    player_.mutable_info()->set_coin(player_.info().coin() - coins);
}

void Belongings::payCash(int cash)
{
    require(cash >= 0, 1001);
    require(player_.info().cash() >= cash, 7116);
    player_.mutable_info()->set_cash(player_.info().cash() - cash);
    // Comes after the payment, so cash that was refused counts for no activity.
    countTowards(rules_, player_, activity::spent, cash);
}

int Belongings::count(int item) const
{
    const auto stack = player_.items().find(item);
    return stack == player_.items().end() ? 0 : stack->second;
}

void Belongings::take(int item, int num)
{
    require(num >= 0, 1001);
    require(count(item) >= num, 7002);
    // A stack that is used up is erased, as bag() would show one of 0 as a cell. Taking 5 of 5
    // erases it, 3 of 5 leaves 2.
    if (count(item) == num)
        player_.mutable_items()->erase(item);
    else
        (*player_.mutable_items())[item] -= num;
}

void Belongings::take(const std::vector<define::ItemCost>& items)
{
    // An item listed twice is checked against what the first take left. A refusal halfway comes
    // when earlier items are already gone, and relies on the whole request being undone.
    for (const auto& item : items) take(item.item_id, item.num);
}

pb::PlayerEquipPB& Belongings::addEquipment(int id)
{
    const auto& equip = rules_.equips.get(id);
    auto& piece = *player_.add_equipment();
    piece.set_equip_id(id);
    piece.set_type(equip.type);
    piece.set_sid(newSid());
    piece.set_bag_item_type(Kind::TYPE_EQUIP);
    piece.set_can_sell(equip.is_sellable);
    piece.set_level(1);
    return piece;
}

pb::RuneInfo& Belongings::addRune(int id, int star)
{
    auto& rune = *player_.add_runes();
    rune.set_rune_id(id);
    rune.set_star(star);
    rune.set_sid(newSid());
    return rune;
}

bool Belongings::hasRoomFor(int type, int id, int num) const
{
    // Only props have a limit that refuses; a full purse or full energy doesn't.
    return type != Line::PROP || count(id) + num <= limit::stack;
}

Line Belongings::give(int type, int id, int num)
{
    require(hasRoomFor(type, id, num), 6603);
    return giveWhatFits(type, id, num);
}

Line Belongings::giveWhatFits(int type, int id, int num)
{
    Line line;
    line.set_type(type);
    line.set_id(std::to_string(id));
    line.set_num(num);
    auto& info = *player_.mutable_info();
    switch (type) {
    case Line::COIN: info.set_coin(addTo(info.coin(), num)); break;
    case Line::CASH: info.set_cash(addTo(info.cash(), num)); break;
    case Line::EXP:
        addExperience(rules_, player_, *info.mutable_maincard()->mutable_cardinfo(), num);
        break;
    case Line::PROP: {
        auto& stack = (*player_.mutable_items())[rules_.items.get(id).item_id];
        // Worked out before the stack grows. If the limit were 100, a stack of 95 given 8 would
        // take 5, and one already above the limit takes 0 instead of a negative number.
        line.set_num(std::clamp(limit::stack - stack, 0, num));
        stack += line.num();
        break;
    }
    case Line::EQPT:
        // Each piece gets its own sid, but the line keeps only that of the last one.
        for (int piece = 0; piece < num; ++piece) line.set_sid(addEquipment(id).sid());
        break;
    case Line::ENERGY:
        // Energy may already be above the limit; without this check the minimum would cut it down
        // to the limit.
        if (info.energy() < limit::energy)
            info.set_energy(std::min(info.energy() + num, limit::energy));
        break;
    case Line::RUNE:
        for (int piece = 0; piece < num; ++piece) line.set_sid(addRune(id, 1).sid());
        break;
    default: break;
    }
    return line;
}

pb::PlayerBagPB Belongings::bag() const
{
    pb::PlayerBagPB bag;
    // Copied into a sorted map, because the account's map has no fixed order and the bag should
    // list items by id.
    for (const auto& [id, num] : std::map(player_.items().begin(), player_.items().end())) {
        const auto& item = rules_.items.get(id);
        if (isBook(item.type))
            addStack(*bag.mutable_skill_book(), item, num);
        else if (isInBag(item.type))
            addStack(*bag.mutable_item(), item, num);
    }
    *bag.mutable_equipment()->mutable_lists() = player_.equipment();
    bag.mutable_equipment()->set_cell_num(player_.equipment_size());
    return bag;
}

} // namespace server
