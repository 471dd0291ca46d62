/*
 * Passes lookups and changes of equipment on to the current player and keeps no state of its own.
 * For a gain known only by its id, addEquipById() builds the piece from its row and then takes the
 * same way through addEquip().
 */
#include "game/player/PlayerEquipManage.hpp"

#include "game/App.hpp"
#include "game/player/GameData.hpp"
#include "game/player/PlayerInfo.hpp"

#include <fmt/format.h>

EquipInfo* PlayerEquipManage::getEquip(const std::string& sid) const
{
    return app.player().getEquip(sid);
}

int PlayerEquipManage::hasEquip(const std::string& sid) const
{
    const EquipInfo* const equip = getEquip(sid);
    // The number of pieces under this sid, not just yes or no.
    return equip ? equip->num : 0;
}

void PlayerEquipManage::deleteEquip(const std::string& sid)
{
    app.player().removeEquip(sid);
}
void PlayerEquipManage::addEquip(const EquipInfo& equip)
{
    app.player().addEquip(equip);
}

void PlayerEquipManage::addEquipById(int equip, const std::string& sid, int num)
{
    const define::Equip* const row = app.GameData->equips.find(equip);
    // The type and whether it can be sold come from the row, so without one nothing is added.
    if (!row) {
        fmt::print("there is no equipment {}\n", equip);
        return;
    }
    EquipInfo piece;
    piece.equip_id = equip;
    piece.sid = sid;
    piece.bag_item_type = Consts::FastGoodsTypeDefine::TYPE_EQUIP;
    piece.type = row->type;
    piece.level = 1;
    piece.can_sell = row->is_sellable;
    // If the sid is in the bag already, only this number counts: it is added to the known piece,
    // whose level stays.
    piece.num = num;
    fmt::print("new equipment: {} {}, \"{}\"\n", equip, row->name, sid);
    addEquip(piece);
}
