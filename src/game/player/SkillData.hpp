#pragma once

#include "rules/definitions/Skill.hpp"

#include <string>

namespace pb {
class SkillPB;
}

// One skill of a hero or a pet, as far as the player has brought it.
class SkillData
{
public:
    SkillData() = default;
    explicit SkillData(const pb::SkillPB& source);
    // At the beginning of its way, as the definitions know it. Designers' tools have all unlocked.
    SkillData(std::string id, int slot);

    void update(const pb::SkillPB& source);

    std::string skill_id;
    int is_unlocked = 0;
    int index = 0; // its slot
    int level = 0;
    // What the next level takes; only pets' skills carry it.
    int can_upgrade_by_coin = 0;
    int upgrade_level = 0;
    int upgrade_coin = 0;

    // Its row at its level, or at the first where there is none. Nothing for an unknown skill.
    const define::Skill* getDefineByID() const;
    std::string skillIconPath() const;
    std::string skillunlockIconPath() const;
    std::string getSkillName() const;
    std::string getSKillDescription() const;
    std::string getSKillNextDescription() const;

private:
    const define::Skill* row(int wanted) const;
};
