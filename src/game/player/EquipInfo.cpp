/*
 * Copies a piece of equipment from its protobuf message and answers questions about it from the
 * definition tables. Its texts, quality and role are not kept here but looked up by equip_id at
 * each call, through the shared GameData, which must exist by then.
 */
#include "game/player/EquipInfo.hpp"

#include "BagRecords.pb.h"
#include "game/App.hpp"
#include "game/player/GameData.hpp"

// num is not among the copied fields and keeps its value.
void EquipInfo::update(const pb::PlayerEquipPB& source)
{
    equip_id = source.equip_id();
    sid = source.sid();
    bag_item_type = source.bag_item_type();
    type = source.type();
    level = source.level();
    can_sell = source.can_sell();
}

const define::Equip* EquipInfo::getDefineByID() const
{
    return app.GameData->equips.find(equip_id);
}

const define::EquipStrengthen* EquipInfo::getDefineStrenthenByID() const
{
    // The key holds the level too, so a changed level leads to another row.
    return app.GameData->equipStrengthens.find(define::EquipStrengthen::key(equip_id, level));
}

// A column of the piece's row; nothing for a piece that the definitions do not know.
template <class Value>
static Value column(const EquipInfo& equip, Value define::Equip::*member)
{
    const define::Equip* const define = equip.getDefineByID();
    // Value() is 0 for numbers and an empty text for strings, so the getters need no null check.
    return define ? define->*member : Value();
}

// Reads the row's type, not the field that update fills.
int EquipInfo::getEquipType() const
{
    return column(*this, &define::Equip::type);
}
std::string EquipInfo::getEquipName() const
{
    return column(*this, &define::Equip::name);
}
std::string EquipInfo::getEquipDescription() const
{
    return column(*this, &define::Equip::description);
}
std::string EquipInfo::getEquipIcon() const
{
    return column(*this, &define::Equip::icon);
}
int EquipInfo::getEquipQuality() const
{
    return column(*this, &define::Equip::quality);
}
int EquipInfo::getEquipRoleType() const
{
    return column(*this, &define::Equip::role_type);
}
