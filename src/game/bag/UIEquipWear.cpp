/*
 * Lists the pieces in the bag that fit one place of a hero and asks the server to put on the one
 * tapped. openEquipWear is the way in: it opens the screen only if there is something to list. The
 * constructor then fills the cells, and those the hero has the level for lead to wear. Success
 * calls the opener back and closes the screen.
 */
#include "game/bag/UIEquipWear.hpp"

#include "engine/Button.hpp"
#include "game/App.hpp"
#include "game/bag/BagRequests.hpp"
#include "game/bag/EquipValues.hpp"
#include "game/bag/WornSlots.hpp"
#include "game/guide/Guides.hpp"
#include "game/overlay/Toasts.hpp"
#include "game/pieces/Goods.hpp"
#include "game/pieces/HeroCell.hpp"
#include "game/scenes/Opening.hpp"

#include <fmt/format.h>

#include <algorithm>

static constexpr int columns = 4;
static constexpr Size pieceStep{154, 246};

// The hero is read only while constructing. Its card type and level are copied, because the cells
// and the request need them later.
UIEquipWear::UIEquipWear(const CardInfo& hero, int type, Then<> worn)
    : Screen("AddEquip.ExportJson"),
      cells_(get<ScrollView>("ScrollView_240"), takeTemplate<Widget>("Image_base_0"), columns,
             pieceStep),
      card_type_(hero.card_type),
      worn_(std::move(worn))
{
    get<Button>("panal_Button_close").onTap([this] { exit(); });

    // The pieces are copied, since the callback that fills the cells keeps its own list.
    std::vector<EquipInfo> pieces;
    for (const EquipInfo* const piece : fittingEquips(type, hero.define.role_type))
        pieces.push_back(*piece);
    // What the hero has to grow into comes last.
    std::ranges::stable_partition(
        pieces, [&hero](const EquipInfo& piece) { return neededLevel(piece) <= hero.level; });
    // Must be taken before the list is moved into the callback below.
    const int count = static_cast<int>(pieces.size());
    cells_.build(count,
                 [this, pieces = std::move(pieces), level = hero.level](Widget& cell, int index) {
                     const EquipInfo& piece = pieces[static_cast<std::size_t>(index)];
                     const Goods goods = Goods::equip(piece.equip_id);
                     showGoods(cell.get<Widget>("equip_icon"), goods);
                     cell.get<Label>("cell_count").setText(fmt::format("Lv.{}", piece.level));
                     cell.get<Label>("equip_name").setText(goods.name);
                     auto& job = cell.get<Image>("Image_job_w");
                     job.setVisible(piece.type == Consts::EquipType::Weapon);
                     if (job.visible()) showJob(job, piece.getEquipRoleType());
                     // The place is empty, so the piece adds all that it is worth.
                     const auto values = equipValues(piece);
                     // The labels count from 1, so the first value goes to gain_1.
                     for (std::size_t i = 0; i < values.size(); ++i)
                         cell.get<Label>(fmt::format("gain_{}", i + 1))
                             .setText(fmt::format("{} +{}", values[i].caption, values[i].text()));
                     showNeededLevel(cell.get<Label>("needed_level"), piece, level);
                     const int needed = neededLevel(piece);
                     // A piece for level 30 can be tapped by a hero of level 25 too, but it is
                     // grey and the tap only tells both levels.
                     if (needed <= level) return cell.onTap([this, sid = piece.sid] { wear(sid); });
                     cell.get<Widget>("equip_icon").setLook(Look::grey);
                     cell.onTap([level, needed] {
                         PublicApi::setErrorNoticeMessage(
                             fmt::format("{}级才能穿，这位英雄现在{}级", needed, level));
                     });
                 });
}

// The guide hears of the arrival after the screen has closed, when the opener is in front again.
void UIEquipWear::exit()
{
    Screen::exit();
    TOGUIDEBYTOUCH(GuidePhase::arrived);
}

// A refusal leaves the choice open.
void UIEquipWear::wear(const std::string& sid)
{
    // The opener is told before this screen closes, so it has drawn the new piece by the time exit
    // reports to the guide.
    TOGUIDEBYTOUCH(GuidePhase::tapped);
    PublicApi::wearEquip(card_type_, sid, {this, [this](bool yes) {
                                               if (!yes) return;
                                               worn_();
                                               exit();
                                           }});
}

// Pieces above the hero's level count as an offer here. If the bag holds nothing else, the screen
// opens with grey cells and no message appears.
void openEquipWear(Screen& opener, const CardInfo& hero, int type, Then<> worn)
{
    if (fittingEquips(type, hero.define.role_type).empty())
        return PublicApi::setErrorNoticeMessage(
            type == Consts::EquipType::Weapon ? "包裹里没有相应武器" : "包裹里没有相应装备");
    openOver(
        opener, make<UIEquipWear>(hero, type, std::move(worn)),
        {.hidesOpener = false, .ask = {}, .shown = [] { TOGUIDEBYTOUCH(GuidePhase::arrived); }});
}
