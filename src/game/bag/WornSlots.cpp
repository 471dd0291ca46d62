/*
 * Draws the equipment places of a hero into widgets that belong to the screen, and passes taps on
 * to its owner. The constructor does what stays the same: the names and the locked place. Each
 * call of show then goes through the open places and draws them worn or empty. Since the same
 * widgets are used for one hero after another, showEmpty and showWorn must each undo what the
 * other has set.
 */
#include "game/bag/WornSlots.hpp"

#include "engine/Button.hpp"
#include "engine/Image.hpp"
#include "engine/Label.hpp"
#include "game/App.hpp"
#include "game/bag/EquipValues.hpp"
#include "game/pieces/Goods.hpp"
#include "game/pieces/HeroCell.hpp"
#include "game/player/PlayerInfo.hpp"

#include <fmt/format.h>

#include <algorithm>
#include <array>

using namespace engine;
namespace Wear = Consts::EquipType;

namespace {
struct Slot
{
    int type;
    const char* name;
};
} // namespace
// The order decides the place on the screen: the first goes to slot_1, the fifth to slot_5.
static constexpr std::array slots{Slot{Wear::Weapon, "武器"}, Slot{Wear::Clothes, "衣服"},
                                  Slot{Wear::Shoes, "鞋子"}, Slot{Wear::Ring, "戒指"},
                                  Slot{Wear::Nicklace, "项链"}};

// The order of the player's sorted list is kept. Level isn't looked at, so callers have to compare
// neededLevel themselves.
std::vector<const EquipInfo*> fittingEquips(int type, int role_type)
{
    auto pieces = app.GameSession->getPlayerInfo().getEquipListSort();
    std::erase_if(pieces, [=](const EquipInfo* piece) {
        return piece->type != type ||
               (type == Wear::Weapon && piece->getEquipRoleType() != role_type);
    });
    return pieces;
}

static Widget& slotAt(const Widget& screen, std::size_t index)
{
    return screen.get<Widget>(fmt::format("slot_{}", index + 1));
}

WornSlots::WornSlots(Widget& screen, Touched touched)
    : screen_(screen),
      touched_(std::move(touched))
{
    for (std::size_t i = 0; i < slots.size(); ++i)
        slotAt(screen, i).get<Label>("slot_name").setText(slots[i].name);
    // One behind the table, thus slot_6. As show goes through the table only, what is set here
    // stays.
    Widget& locked = slotAt(screen, slots.size());
    for (const char* const part : {"Image_add", "Image_remove", "Image_job"})
        locked.get(part).setVisible(false);
    locked.get("Image_lock").setVisible(true);
    locked.get<Widget>("Image_Yellowbg").setTouchEnabled(false);
}

void WornSlots::show(const CardInfo& hero, const std::string& focused)
{
    const auto worn = hero.getWornByType();
    for (std::size_t i = 0; i < slots.size(); ++i) {
        Widget& slot = slotAt(screen_, i);
        const auto piece = std::ranges::find(worn, slots[i].type, &EquipInfo::type);
        if (piece == worn.end())
            showEmpty(slot, slots[i].type, hero);
        else
            showWorn(slot, *piece);
        // An empty place gets no edge, and piece may be read only if it isn't the end.
        slot.get("Image_Edge").setVisible(piece != worn.end() && piece->sid == focused);
    }
}

// The plus is pale where the bag has nothing that the hero can wear yet.
void WornSlots::showEmpty(Widget& slot, int type, const CardInfo& hero)
{
    auto& back = slot.get<Image>("Image_Yellowbg");
    showFrame(back, {});
    back.get("cell_icon").setVisible(false);
    back.get<Label>("cell_count").setText("");
    // Drops the tap of a piece shown here before, which would still report that piece's sid.
    back.onTap({});
    slot.get("slot_name").setVisible(true);
    slot.get("Image_job").setVisible(false);
    slot.get("Image_remove").setVisible(false);
    auto& plus = slot.get<Button>("Image_add");
    plus.setVisible(true);
    // If the hero is at level 20 and the only shoes in the bag need 25, the plus is grey. It can
    // be tapped all the same, and the owner decides what follows.
    const bool offers = std::ranges::any_of(
        fittingEquips(type, hero.define.role_type),
        [&hero](const EquipInfo* piece) { return neededLevel(*piece) <= hero.level; });
    plus.setLook(offers ? Look::plain : Look::grey);
    plus.onTap([this, type] { touched_.add(type); });
}

void WornSlots::showWorn(Widget& slot, const EquipInfo& piece)
{
    auto& back = slot.get<Widget>("Image_Yellowbg");
    showGoods(back, Goods::equip(piece.equip_id));
    back.get("cell_icon").setVisible(true);
    back.get<Label>("cell_count").setText(fmt::format("Lv.{}", piece.level));
    // The sid is copied because the piece lies in a list that ends with show, while the tap comes
    // later.
    back.onTap([this, sid = piece.sid] { touched_.piece(sid); });
    slot.get("slot_name").setVisible(false);
    slot.get("Image_add").setVisible(false);
    auto& off = slot.get<Button>("Image_remove");
    off.setVisible(true);
    off.onTap([this, sid = piece.sid] { touched_.takeOff(sid); });
    auto& job = slot.get<Image>("Image_job");
    // Pieces without an occupation, whose role type is 0, show no job sign.
    job.setVisible(piece.getEquipRoleType() > 0);
    if (job.visible()) showJob(job, piece.getEquipRoleType());
}
