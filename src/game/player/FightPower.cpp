#include "game/player/FightPower.hpp"

#include "game/player/CardInfo.hpp"
#include "game/player/PlayerPetInfo.hpp"

// A hero lives for about eight of its blows, and armour counts for half an attack.
static constexpr double lifeWeight = 1 / 8.;
static constexpr double armourWeight = 1 / 2.;
static constexpr double skillWeight = 12; // for each level of an open skill

static double weigh(double life, double attack, double armour)
{
    return life * lifeWeight + attack + armour * armourWeight;
}

static double weigh(const SkillData& skill)
{
    return skill.is_unlocked ? skill.level * skillWeight : 0;
}

double getfightPower(const CardInfo& card)
{
    const AttributeTotals own = card.getSlavesAttibutesValues();
    const EquipBonus worn = card.getEquipAttributeValues();
    double power = weigh(own.end_hp + worn.endHp, own.end_pa + own.end_ma + worn.endPa + worn.endMa,
                         own.end_arm + own.end_mr + worn.end_arm + worn.end_mr);
    for (const auto* const skills : {&card.active_skills, &card.auto_skills, &card.passive_skills})
        for (const auto& skill : *skills) power += weigh(*skill);
    return power;
}

double getfightPower(const PlayerPetInfo& pet)
{
    const auto values = pet.getPetAtt(pet.level);
    double power = weigh(values.hp, values.attack, values.armour) + weigh(pet.active_skill);
    for (const auto& [id, skill] : pet.passive_skills) power += weigh(skill);
    return power;
}
