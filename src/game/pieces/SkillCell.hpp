#pragma once

#include "engine/Widget.hpp"
#include "rules/Limits.hpp"

#include <string>
#include <vector>

struct SkillView;

// Skills as pages about heroes list them. These fill copies of the fragment "skill", or of
// "skill_grown", which has a bar for the level.
inline constexpr int highestSkillLevel = limit::skillLevel;

// Which skills there are tells the colour of the frame.
enum class SkillKind
{
    active,
    automatic,
    passive
};

// One that the hero has yet to learn lies under a cover.
void showSkill(engine::Widget& cell, SkillKind kind, const SkillView& skill);
// A place for a skill that doesn't exist yet.
void showLockedSkill(engine::Widget& cell, SkillKind kind = SkillKind::passive);
// A skill of a hero whom the player doesn't own: only its icon is known, in grey.
void showUnknownSkill(engine::Widget& cell, SkillKind kind, const std::string& icon);

// Some of a panel's places, "skill__1" and so on. Those without a skill stay locked.
void showSkills(engine::Widget& panel, SkillKind kind, int first, int count,
                const std::vector<SkillView>& skills, bool known = true);
