/*
 * Chooses between a hero's two skills and casts them at the nearest enemy. update runs each frame
 * but looks around only now and then; next picks the skill, and the cast is recorded in
 * last_auto_skill, which makes the two take turns. A player's tap goes through takeForTap, which
 * shares that record and the skills' use times.
 */
#include "game/role/AutoSkills.hpp"

#include "game/role/RoleSprite.hpp"

std::shared_ptr<Skill> AutoSkills::skill(int slot) const
{
    const bool there = slot >= 1 && slot <= static_cast<int>(_skills.size());
    return there ? _skills[static_cast<std::size_t>(slot - 1)] : nullptr;
}

std::shared_ptr<Skill> AutoSkills::usable(int slot) const
{
    const auto one = skill(slot);
    return one && one->ready(_role.getGameLayer().time()) ? one : nullptr;
}

// With both ready it is the second.
std::shared_ptr<Skill> AutoSkills::takeForTap()
{
    auto weapon = usable(1);
    // Being ready is enough for the first to count as the last one used, which hands the turn to a
    // ready second.
    if (weapon) last_auto_skill = weapon;
    const auto second = usable(2);
    if (second && last_auto_skill && last_auto_skill == skill(1)) weapon = last_auto_skill = second;
    if (!weapon) return _role.normalAttack();
    weapon->setLastUseTime(_role.getGameLayer().time());
    return weapon;
}

std::shared_ptr<Skill> AutoSkills::next() const
{
    const auto first = usable(1);
    const auto second = usable(2);
    if (!first || !second) return first ? first : second;
    // The one that takes longer to come back begins.
    if (!last_auto_skill)
        return first->define().cd.value_or(0) < second->define().cd.value_or(0) ? second : first;
    return last_auto_skill == first ? second : first;
}

void AutoSkills::update()
{
    constexpr int often = 5; // looking at the field takes time
    // Looks on every fifth call. After lookAtOnce the count falls to -1, which passes at once.
    if (_skills.empty() || --_wait > 0) return;
    _wait = often;
    if (!_role.getGameLayer().getFightState() || _role.getFSM().is(StateType::Attack)) return;
    const auto skill = next();
    if (!skill) return;
    RoleSprite* const enemy = _role.findTheNearestEnemy(41, 20);
    if (!enemy) return;
    const Event event = Events::AutoSkill({.target = enemy, .skill = skill});
    // An event he cannot handle now costs nothing: the skill's use time and the turn change only
    // after a cast.
    if (!_role.canHandleEvent(event)) return;
    _role.handleEvent(event);
    skill->setLastUseTime(_role.getGameLayer().time());
    last_auto_skill = skill;
    _role.getGameLayer().onAutoSkill(_role);
}
