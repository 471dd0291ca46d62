/*
 * Takes a pet over from the server's message and answers questions about it from its definition
 * row. The row is found by star and pet_id together, which is why update calls loadDefine after a
 * change of star. Changes of mood end in updateEnergyPush, which plans or cancels the reminder
 * from the new value.
 */
#include "game/player/PlayerPetInfo.hpp"

#include "PetRecords.pb.h"
#include "game/App.hpp"
#include "game/common/Find.hpp"
#include "game/player/GameData.hpp"
#include "game/player/Push.hpp"

#include <algorithm>

void PlayerPetInfo::update(const pb::PetPB& source)
{
    const int before = star;
    pet_id = source.pet_id();
    star = source.star();
    level = source.level();
    exp = source.exp();
    pid = source.pid();
    mood = source.mood();
    mood_update_time = source.mood_update_time();
    recover_mood_next_time = source.recover_mood_next_time();
    active_skill.update(source.active_skill());
    // Skills the message does not name keep their old records, as nothing is erased.
    for (const pb::SkillPB& skill : source.passive_skills())
        passive_skills[skill.skill_id()].update(skill);
    if (star != before) loadDefine();
    updateEnergyPush();
}

void PlayerPetInfo::loadDefine()
{
    define = app.GameData->pets.find(getStarPetId());
}

std::string PlayerPetInfo::getIcon() const
{
    return define ? define->pet_icon : "tt_9001.png";
}
int PlayerPetInfo::getPetType() const
{
    return define ? define->pet_type : 1;
}

PlayerPetInfo::Attributes PlayerPetInfo::getPetAtt(int at) const
{
    if (!define) return {};
    const int steps = at - 1;
    // Level 1 has the bare base values; level 5 adds four times the multiplier.
    return {define->base_hp + define->multi_hp * steps, define->base_pa + define->multi_pa * steps,
            define->base_arm + define->multi_arm * steps};
}

SkillData* PlayerPetInfo::getPassiveSkills(const std::string& skill)
{
    return findIn(passive_skills, skill);
}

void PlayerPetInfo::addPassiveSkillLevel(const std::string& skill, int to)
{
    if (SkillData* const known = getPassiveSkills(skill)) known->level = to;
}

void PlayerPetInfo::setPassiveSkillsLockStatus(const std::string& skill, int status)
{
    if (SkillData* const known = getPassiveSkills(skill)) known->is_unlocked = status;
}

void PlayerPetInfo::useMood()
{
    // Mood stops at 0: with 3 left and a cost of 5 it becomes 0, not -2.
    if (define) mood = std::max(mood - define->fight_mood_cost, 0);
    updateEnergyPush();
}

void PlayerPetInfo::setMood(int to)
{
    mood = to;
    updateEnergyPush();
}

void PlayerPetInfo::updateEnergyPush() const
{
    constexpr const char* key = "PetRecovery";
    const int missing = Consts::petMaxMood - mood;
    const define::Pet* const row = app.GameData->pets.find(getStarPetId());
    if (missing <= 0 || !row) return push::cancel(key);
    const double interval = row->mood_recovery_time * 60;
    // The first missing point needs only the time left, each further one a whole interval: 3
    // missing points add two intervals.
    push::plan(key, interval * (missing - 1) + recover_mood_next_time);
}
