#pragma once

#include "game/common/PublicApi.hpp"

#include <map>

namespace pb {
class PetSummonResponse;
} // namespace pb
class SkillData;

namespace PublicApi {

// --- Pets
void Send_quest_PetList(Then<bool> then = {});
// Moods as they are now, and what the next level of each skill takes.
void Send_Quest_PetDetail(Then<bool> then = {});
void Send_quest_PetMoodRecovery(int pet, Then<bool> then = {});
void feedPet(int pet, int food, int num, Then<bool> then);
// Materials by their item ids. A reply without a pet's star says that none came.
void summonPet(const std::map<int, int>& materials, Then<const pb::PetSummonResponse&> then);
void upgradePetSkill(int pet, const SkillData& skill, Then<bool> then);

} // namespace PublicApi
