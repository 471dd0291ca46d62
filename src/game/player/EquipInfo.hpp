#pragma once

#include "rules/definitions/Equip.hpp"
#include "rules/definitions/EquipStrengthen.hpp"

#include <string>

namespace pb {
class PlayerEquipPB;
}

// One piece of equipment that the player owns, in the bag or on a hero.
class EquipInfo
{
public:
    EquipInfo() = default;
    explicit EquipInfo(const pb::PlayerEquipPB& source) { update(source); }
    void update(const pb::PlayerEquipPB& source);

    int equip_id = 0;
    std::string sid; // this very piece
    int bag_item_type = 0;
    int type = 0;  // where it is worn, see Consts::EquipType
    int level = 0; // strengthened this far
    int can_sell = 0;
    int num = 1;

    const define::Equip* getDefineByID() const;
    const define::EquipStrengthen* getDefineStrenthenByID() const;

    int getEquipType() const;
    int getEquipLevel() const { return level; }
    void setEquipLevel(int to) { level = to; }
    std::string getEquipName() const;
    int getEquipId() const { return equip_id; }
    std::string getEquipDescription() const;
    std::string getEquipIcon() const;
    int getEquipQuality() const;
    int getEquipRoleType() const; // 1 warrior, 2 hunter, 3 mage
};
