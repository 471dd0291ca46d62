#pragma once

#include "game/common/TimeLeft.hpp"
#include "game/player/SkillData.hpp"
#include "rules/definitions/Pet.hpp"

#include <map>
#include <string>

namespace pb {
class PetPB;
}

// One of the player's pets. Fighting costs it some of its mood, which comes back by itself.
class PlayerPetInfo
{
public:
    int pet_id = 0;
    int star = 0;
    int level = 0;
    int exp = 0;
    std::string pid; // this very pet
    int mood = 0;
    int mood_update_time = 0;
    TimeLeft recover_mood_next_time; // until the next point
    SkillData active_skill;
    std::map<std::string, SkillData> passive_skills; // by their ids

    // The row of its star. Nothing before the first update.
    const define::Pet* define = nullptr;

    void update(const pb::PetPB& source);
    void loadDefine();
    std::string getStarPetId() const { return define::Pet::key(star, pet_id); }
    std::string getIcon() const;
    int getPetType() const;

    struct Attributes
    {
        double hp = 0;
        double attack = 0;
        double armour = 0;
    };
    Attributes getPetAtt(int level) const;

    const SkillData& getActiveSkill() const { return active_skill; }
    int getActiveSkillLevel() const { return active_skill.level; }
    SkillData* getPassiveSkills(const std::string& skill);
    // The new level itself, not what is added to the old.
    void addActiveSkillLevel(int to) { active_skill.level = to; }
    void addPassiveSkillLevel(const std::string& skill, int to);
    void setPassiveSkillsLockStatus(const std::string& skill, int status);

    // What one fight takes.
    void useMood();
    void setMood(int mood);
    // Plans the message that tells the player when the pet has recovered.
    void updateEnergyPush() const;
};
