#pragma once

#include <string>

class PlayerPetInfo;
class SkillData;
namespace define {
struct Pet;
}

// What the pages about pets share.

inline constexpr int trainGuide = 126; // of questGuides.json

// Its whole figure; in grey as long as the player only dreams of it.
std::string petPicture(const define::Pet& pet, bool owned);

// The skills of a pet by their places on the screen, from 1 on: the one that it casts, and what its
// master gets from it.
inline constexpr int petSkills = 3;
const SkillData* petSkill(const PlayerPetInfo& pet, int place);
