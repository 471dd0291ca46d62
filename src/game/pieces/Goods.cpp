/*
 * Turns a kind, an id and a count into a Goods value and paints it on the widgets of a cell. Each
 * maker ends in Goods::reward, which starts from fixed names and icons and lets a row of the
 * reward table override them. The drawing functions work from the finished value alone, so a
 * screen can build a Goods once and show it anywhere.
 */
#include "game/pieces/Goods.hpp"

#include "QuestRecords.pb.h"
#include "engine/Label.hpp"
#include "engine/Loop.hpp"
#include "game/App.hpp"
#include "game/player/GameData.hpp"

#include <fmt/format.h>

#include <map>

using namespace engine;
using Kind = pb::DefineRewardItem;

static constexpr int soulTag = 1;

Goods Goods::reward(int kind, int id, int count)
{
    // Fallbacks for kinds that may have no table row. A kind in neither place keeps an empty icon.
    static const std::map<int, const char*> icons{{Kind::COIN, "common_coin.png"},
                                                  {Kind::EXP, "quest_exp.png"},
                                                  {Kind::CASH, "common_cash.png"},
                                                  {Kind::ENERGY, "common_energy.png"}};
    const std::string name = PublicApi::getRewardName(kind, id);
    Goods goods{.name = name, .description = name, .count = count};
    if (const auto icon = icons.find(kind); icon != icons.end()) goods.icon = icon->second;
    // Item types exist for props alone; anything else keeps type 0.
    if (const define::Item* const item =
            kind == Kind::PROP ? app.GameData->items.find(id) : nullptr)
        goods.type = item->type;
    // The icon lookup below repeats this search with the same kind and id, so its optional holds a
    // value whenever this row was found.
    if (const auto row = app.GameData->findRewardRow(kind, id)) {
        const auto icon = PublicApi::getItemIconByIdAndType(id, kind);
        goods.description = row->description;
        goods.quality = row->quality;
        goods.icon = icon->picture;
        goods.soul = icon->soul;
    }
    return goods;
}

Goods Goods::item(int id, int count)
{
    return reward(Kind::PROP, id, count);
}
Goods Goods::equip(int id)
{
    return reward(Kind::EQPT, id);
}
Goods Goods::of(const RewardRow& row)
{
    return row.isEquip() ? equip(row.id) : item(row.id);
}

bool Goods::isSkillBook() const
{
    namespace Type = Consts::FastGoodsTypeDefine;
    return type == Type::TYPE_SKILLBOOK || type == Type::TYPE_SKILLBOOK_FRAG;
}

void showFrame(Image& frame, const Goods& goods)
{
    // Quality 0, the default, and anything above 5 get the plain item background.
    const bool equip = goods.quality >= 1 && goods.quality <= 5;
    frame.setPicture(loop().pictures.frame(
        equip ? fmt::format("common_equip_type_{}.png", goods.quality) : "common_item_bg.png"));
}

void showIcon(Image& icon, const Goods& goods)
{
    // Cells can be filled again, so the mark of an earlier soul goes first; otherwise it would
    // stay over the next icon.
    icon.removeChild(soulTag);
    icon.setPicture(loop().pictures.any(goods.icon));
    if (!goods.soul) return;
    auto& mark = icon.add(make<Image>(loop().pictures.file("ui/soul.png")), 0, soulTag);
    mark.setSize(icon.size());
    mark.setPosition(icon.size().width / 2, icon.size().height / 2);
}

void showGoods(Widget& cell, const Goods& goods)
{
    // The cell itself is the frame and must be an Image, or the cast throws std::bad_cast.
    showFrame(dynamic_cast<Image&>(cell), goods);
    showIcon(cell.get<Image>("cell_icon"), goods);
    cell.get("cell_book").setVisible(goods.isSkillBook());
    cell.get<Label>("cell_count").setText(goods.count > 1 ? std::to_string(goods.count) : "");
}

std::string PublicApi::getRewardName(int kind, int id)
{
    switch (kind) {
    case Kind::COIN: return "金币";
    case Kind::EXP: return "经验";
    case Kind::CASH: return "钻石";
    case Kind::ENERGY: return "体力";
    case Kind::RUNE: return "宠物心情";
    default: break;
    }
    // Kinds without a fixed name are looked up, and an unknown one gives an empty string.
    const auto row = app.GameData->findRewardRow(kind, id);
    return row ? row->name : "";
}

GoodsIcon PublicApi::getItemIcon(int item, const std::string& icon)
{
    constexpr int firstSoul = 100001;
    constexpr int lastSoul = 100033;
    // Both ends belong to the range: 100001 and 100033 are souls, 100034 keeps its own icon. A
    // soul whose hero has no portrait falls back to that icon too, unmarked.
    if (item < firstSoul || item > lastSoul) return {icon, false};
    const std::string hero = app.GameData->getDebriHeadIcon(item);
    return hero.empty() ? GoodsIcon{icon, false} : GoodsIcon{hero, true};
}

std::optional<GoodsIcon> PublicApi::getItemIconByIdAndType(int id, int kind)
{
    const auto row = app.GameData->findRewardRow(kind, id);
    if (!row) return {};
    return row->isEquip() ? GoodsIcon{row->icon, false} : getItemIcon(id, row->icon);
}
