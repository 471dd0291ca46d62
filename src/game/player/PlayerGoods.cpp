// What the player owns beside heroes and pets.

#include "game/App.hpp"
#include "game/common/Find.hpp"
#include "game/player/PlayerInfo.hpp"
#include "game/player/PlayerSkillManage.hpp"
#include "rules/Limits.hpp"

#include <algorithm>
#include <functional>
#include <tuple>

// Serves items and skill books alike. A new id brings in the whole record; for a known one only
// the number is used, and the stack keeps its own type and can_sell.
static void addTo(std::map<int, ItemInfo>& stacks, const ItemInfo& item)
{
    const auto [stack, added] = stacks.try_emplace(item.item_id, item);
    // What goes beyond the limit is lost: if it were 999, then 990 and 20 would make 999.
    if (!added) stack->second.num = std::min(stack->second.num + item.num, limit::stack);
}

ItemInfo* PlayerInfo::getItem(int item)
{
    return findIn(itemList, item);
}
void PlayerInfo::addItem(const ItemInfo& item)
{
    addTo(itemList, item);
}

int PlayerInfo::itemNum(int item) const
{
    const ItemInfo* const stack = findIn(itemList, item);
    return stack ? stack->num : 0;
}

void PlayerInfo::decItem(int item, int num)
{
    ItemInfo* const stack = getItem(item);
    if (!stack) return;
    // Of a stack of 5, taking 3 leaves 2, while taking 5 or 8 removes it. Taking too many is not
    // reported, so a caller that cares has to ask itemNum() before. No stack is left at 0 here.
    if (stack->num <= num)
        removeItem(item);
    else
        stack->num -= num;
}

void PlayerInfo::addEquip(const EquipInfo& equip)
{
    // Pieces are told apart by sid and not by equip_id, so two swords with different sids stay
    // separate entries.
    const auto [known, added] = equipList.try_emplace(equip.sid, equip);
    if (!added) known->second.num += equip.num;
}

EquipInfo* PlayerInfo::getEquip(const std::string& sid)
{
    return findIn(equipList, sid);
}

// The pointers lead into equipList. Adding equipment leaves them valid, but removing a piece or
// calling setEquipList() does not.
std::vector<const EquipInfo*> PlayerInfo::getEquipListSort() const
{
    std::vector<const EquipInfo*> equips;
    for (const auto& [sid, equip] : equipList) equips.push_back(&equip);
    std::ranges::stable_sort(equips, {}, [](const EquipInfo* equip) {
        // The minus signs turn an ascending sort round: quality and level run from high to low,
        // type from low to high. Quality 3 at level 10 gives (-3, -10) and comes before level 5
        // with (-3, -5).
        return std::tuple(-equip->getEquipQuality(), -equip->level, equip->type);
    });
    return equips;
}

void PlayerInfo::addSkillBook(const SkillBookInfo& book)
{
    addTo(skillBookList, book);
}
SkillBookInfo* PlayerInfo::getSkillBookItem(int item)
{
    return findIn(skillBookList, item);
}

bool PlayerInfo::removeSkillBookItem(int item, int num)
{
    // The change goes through PlayerSkillManager instead of straight to skillBookList, and a null
    // answer becomes false.
    return app.PlayerSkillManager->deleteItem(item, num) != nullptr;
}

GoddessInfo* PlayerInfo::getGoddess(int type)
{
    return findIn(goddessList, type);
}

std::vector<const GoddessInfo*> PlayerInfo::getGoddessListSort() const
{
    std::vector<const GoddessInfo*> goddesses;
    for (const auto& [type, goddess] : goddessList) goddesses.push_back(&goddess);
    // Heroes that can be summoned now come first.
    std::ranges::stable_sort(goddesses, {}, [](const GoddessInfo* goddess) {
        // As false sorts before true, goddesses in the state Lock lead. The others follow with the
        // higher states first, and equal ones stay in the order of their types.
        return std::tuple(goddess->states != pb::GoddessInfo::Lock, -goddess->states);
    });
    return goddesses;
}

int PlayerInfo::materialNum(int material) const
{
    return countIn(materialList, material);
}
int PlayerInfo::runePieceNum(int star) const
{
    return countIn(runePieceList, star);
}

std::optional<RuneInfo> PlayerInfo::removeRune(const std::string& sid)
{
    // Taken out of the bag and handed to the caller, who has to put it somewhere, for instance on
    // a goddess. Asking again for the same sid gives nothing.
    const auto rune = runeList.extract(sid);
    if (rune.empty()) return {};
    return rune.mapped();
}

std::vector<const RuneInfo*> PlayerInfo::getRuneListSort() const
{
    std::vector<const RuneInfo*> runes;
    for (const auto& [sid, rune] : runeList) runes.push_back(&rune);
    std::ranges::stable_sort(runes, std::greater(), [](const RuneInfo* rune) {
        // std::greater turns the whole tuple round, so among runes of equal star and level the
        // higher rune_id comes first.
        return std::tuple(rune->star, rune->level, rune->rune_id);
    });
    return runes;
}
