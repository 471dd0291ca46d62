/*
 * Holds the state of one skill and reads its texts and icons from the definitions. Server records
 * come in through update, which the constructor uses too. Names, icons and descriptions are looked
 * up by skill id and level at each call, so they follow a new level at once.
 */
#include "game/player/SkillData.hpp"

#include "SkillRecords.pb.h"
#include "game/App.hpp"
#include "game/player/GameData.hpp"
#include "rules/Limits.hpp"

#include <fmt/format.h>

static constexpr const char* highest = "已达到最大等级";

SkillData::SkillData(const pb::SkillPB& source)
{
    update(source);
    // Has to come after update, which writes the server's own value.
    if (app.MapEditor) is_unlocked = 1;
}

SkillData::SkillData(std::string id, int slot)
    : skill_id(std::move(id)),
      is_unlocked(app.MapEditor ? 1 : 0),
      index(slot),
      level(1)
{}

void SkillData::update(const pb::SkillPB& source)
{
    // Compared before the fields are overwritten; afterwards both sides would be equal.
    const bool isAsBefore = skill_id == source.skill_id() && level == source.level();
    skill_id = source.skill_id();
    is_unlocked = source.is_unlocked();
    index = source.index();
    level = source.level();
    // Most lists name no prices, and the last level has none.
    if (level < limit::skillLevel && isAsBefore && !source.has_upgrade_coin()) return;
    // After a change of skill or level the old prices no longer apply, so they are overwritten
    // even when the record brings none.
    can_upgrade_by_coin = source.can_upgrade_by_coin();
    upgrade_level = source.upgrade_level();
    upgrade_coin = source.upgrade_coin();
}

const define::Skill* SkillData::row(int wanted) const
{
    const auto* const levels = app.GameData->skills.find(skill_id);
    return levels ? levels->find(wanted) : nullptr;
}

const define::Skill* SkillData::getDefineByID() const
{
    // Level 0 and levels over the limit use the first row, so that name and icon can still be
    // found.
    return row(level < 1 || level > limit::skillLevel ? 1 : level);
}

static std::string iconOf(const define::Skill* row, const std::string& id)
{
    if (row && !row->skill_icon.empty()) return row->skill_icon;
    // A place without a skill needs none.
    if (!id.empty()) fmt::print("skill {} has no icon\n", id);
    return {};
}

std::string SkillData::skillIconPath() const
{
    const std::string icon = iconOf(getDefineByID(), skill_id);
    return icon.empty() ? "skill57-dchbz.png" : icon;
}

std::string SkillData::skillunlockIconPath() const
{
    const std::string icon = iconOf(getDefineByID(), skill_id);
    if (icon.empty()) return "skill01-diliezhan_unlock.png";
    // "fire.png" becomes "icon/skill_unlock/fire_unlock.png". A name without a dot is kept whole,
    // since substr then runs to its end.
    return "icon/skill_unlock/" + icon.substr(0, icon.rfind('.')) + "_unlock.png";
}

std::string SkillData::getSkillName() const
{
    const define::Skill* const define = getDefineByID();
    return define ? define->cname : "";
}

std::string SkillData::getSKillDescription() const
{
    // Unlike the name, the description does not fall back to the first level for a skill at level
    // 0.
    if (level <= 0) return "暂未解锁";
    if (level > limit::skillLevel) return highest;
    const define::Skill* const define = row(level);
    return define ? define->description : "";
}

std::string SkillData::getSKillNextDescription() const
{
    // At level 0 this describes level 1; at the highest level there is no next row to look for.
    if (level + 1 > limit::skillLevel) return highest;
    const define::Skill* const define = row(level + 1);
    return define ? define->description : "";
}
