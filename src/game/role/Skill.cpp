/*
 * Looks up a skill's row and couples each of its effects with that effect's manners. The skill
 * only points to its row, so the tables in app.GameData must outlive it.
 */
#include "game/role/Skill.hpp"

#include "game/App.hpp"
#include "game/player/GameData.hpp"

#include <algorithm>

std::shared_ptr<Skill> Skill::create(const std::string& id, int level)
{
    const auto* const levels = app.GameData->skills.find(id);
    const define::Skill* const row = levels ? levels->find(std::max(level, 1)) : nullptr;
    return row ? std::shared_ptr<Skill>(new Skill(id, *row)) : nullptr;
}

Skill::Skill(const std::string& id, const define::Skill& row) : _id(id), _row(&row)
{
    for (const define::SkillEffect& effect : row.effects) {
        // An effect without manners of its own still counts, with default ones.
        const define::Effect* const manners = app.GameData->effects.find(effect.effect_id);
        _effects.push_back({effect, manners ? *manners : define::Effect{}});
    }
}
