/*
 * Adds up the strength of a hero or pet from its level, its skills and, for heroes, its equipment,
 * by the formulas in rules/FightPower.
 */
#include "game/player/FightPower.hpp"

#include "game/player/CardInfo.hpp"
#include "game/player/PlayerPetInfo.hpp"
#include "rules/FightPower.hpp"

static double powerOf(const SkillData& skill)
{
    // A locked skill adds nothing, whatever its level.
    return skill.is_unlocked ? fightPower::ofSkill(skill.level) : 0;
}

double getfightPower(const CardInfo& card)
{
    double power = fightPower::ofHero(card.define, card.level);
    // A piece without a strengthening row for its id and level is skipped.
    for (const auto& [sid, equip] : card.card_equip)
        if (const auto* const piece = equip.getDefineStrenthenByID())
            power += fightPower::ofEquipment(*piece);
    // Skills are dereferenced unchecked, so the lists must hold no null pointers.
    for (const auto* const skills : {&card.active_skills, &card.auto_skills, &card.passive_skills})
        for (const auto& skill : *skills) power += powerOf(*skill);
    return power;
}

double getfightPower(const PlayerPetInfo& pet)
{
    double power = pet.define ? fightPower::ofPet(*pet.define, pet.level) : 0;
    power += powerOf(pet.active_skill);
    for (const auto& [id, skill] : pet.passive_skills) power += powerOf(skill);
    return power;
}
