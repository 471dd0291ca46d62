#pragma once

#include "game/player/EquipInfo.hpp"

#include <string>

// Adds equipment to the bag and takes it out. The server has agreed already.
class PlayerEquipManage
{
public:
    EquipInfo* getEquip(const std::string& sid) const;
    int hasEquip(const std::string& sid) const;
    void deleteEquip(const std::string& sid);
    void addEquip(const EquipInfo& equip);
    void addEquipById(int equip, const std::string& sid, int num = 1);
};
