/*
 * Finds the picture file of a pet and the skill that belongs to a place on its page.
 */
#include "game/pet/Pets.hpp"

#include "SkillRecords.pb.h"
#include "game/player/PlayerPetInfo.hpp"

#include <fmt/format.h>

std::string petPicture(const define::Pet& pet, bool owned)
{
    return fmt::format("pet/{}/hero_{:03}_card.png", owned ? "pet_half" : "pet_unlock",
                       pet.model_icon.value_or(902));
}

const SkillData* petSkill(const PlayerPetInfo& pet, int place)
{
    if (place == 1) return &pet.active_skill;
    // Place 2 looks for PASSIVE_1, 3 for PASSIVE_2; a pet without a skill of that index gives
    // null.
    const int index = place == 2 ? pb::SkillPB::PASSIVE_1 : pb::SkillPB::PASSIVE_2;
    for (const auto& [id, skill] : pet.passive_skills)
        if (skill.index == index) return &skill;
    return nullptr;
}
