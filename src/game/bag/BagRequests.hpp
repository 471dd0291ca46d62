#pragma once

#include "game/common/PublicApi.hpp"

#include <string>

namespace pb {
class EquipStrengthenResponse;
class SellBagItemResponse;
} // namespace pb

namespace PublicApi {

// --- The bag
void Send_Bag_Item(Then<bool> then);
void Send_Bag_Equip(Then<bool> then);
void Send_skill_Bag(Then<bool> then);
void Send_Bag_Card(Then<bool> then);
void Send_Strength_Card(Then<bool> then);
void sellItem(int item, int num, Then<const pb::SellBagItemResponse&> then);
void sellEquip(const std::string& sid, Then<const pb::SellBagItemResponse&> then);
void useExperience(int item, int num, int card_type, Then<bool> then);

// --- What heroes wear, see CardInfo::getWornByType. A sid is that of the very piece.
void Send_Quest_eqpDetile(int card_type, Then<bool> then);
void wearEquip(int card_type, const std::string& sid, Then<bool> then);
void takeOffEquip(int card_type, const std::string& sid, Then<bool> then);
// Strengthens a worn piece by one level, with luck, or on and on as long as there is something
// to pay with.
void strengthenEquip(int card_type, const std::string& sid, bool onAndOn,
                     Then<const pb::EquipStrengthenResponse&> then);

} // namespace PublicApi
