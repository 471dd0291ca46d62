/*
 * Every state of a skill cell goes through fill(), which sets the parts anew, so a cell may be
 * filled again for another skill. The locked and the unknown state then change one part of what
 * fill() left, and so have to come after it. showSkills() picks the state for each place of a
 * panel.
 */
#include "game/pieces/SkillCell.hpp"

#include "engine/Image.hpp"
#include "engine/Label.hpp"
#include "engine/Loop.hpp"
#include "engine/ProgressBar.hpp"
#include "game/player/SlaveManager.hpp"

#include <fmt/format.h>

using namespace engine;

static void fill(Widget& cell, SkillKind kind, const std::string& icon, const std::string& name,
                 int level)
{
    // Indexed by SkillKind, so the order has to follow the enum: active, automatic, passive.
    static constexpr const char* frames[]{"common_skill-hongk.png", "common_skill-lvk.png",
                                          "common_skill-huangk.png"};
    cell.get<Image>("skill_frame")
        .setPicture(loop().pictures.frame(frames[static_cast<int>(kind)]));
    auto& picture = cell.get<Image>("skill_icon");
    picture.setPicture(loop().pictures.frame(icon));
    // Takes back the grey that showUnknownSkill() may have left on this cell.
    picture.setLook(Look::plain);
    cell.get<Label>("skill_name").setText(name);
    cell.get("skill_cover").setVisible(level < 1);
    cell.get("skill_badge").setVisible(level >= 1);
    cell.get<Label>("skill_level").setText(std::to_string(level));
    // Not all cells have a bar, hence find() and the test.
    if (Node* const progress = cell.find("skill_hp_bg")) {
        progress->setVisible(level >= 1);
        cell.get<ProgressBar>("skill_pro").setPercent(level, highestSkillLevel);
    }
}

void showSkill(Widget& cell, SkillKind kind, const SkillView& skill)
{
    fill(cell, kind, skill.icon, skill.name, skill.level);
}

void showLockedSkill(Widget& cell, SkillKind kind)
{
    fill(cell, kind, "common_skill_lock.png", "", 0);
    // Level 0 made fill() lay the cover, which would lie over the lock.
    cell.get("skill_cover").setVisible(false);
}

void showUnknownSkill(Widget& cell, SkillKind kind, const std::string& icon)
{
    fill(cell, kind, icon, "???", 0);
    cell.get<Image>("skill_icon").setLook(Look::grey);
}

void showSkills(Widget& panel, SkillKind kind, int first, int count,
                const std::vector<SkillView>& skills, bool known)
{
    for (int i = 0; i < count; ++i) {
        // Places count from `first`, skills from 0: with first = 4, skills[0] goes to "skill__4".
        auto& cell = panel.get<Widget>(fmt::format("skill__{}", first + i));
        // Comes before the skill is read, which keeps the index in range; a place beyond the list
        // is locked even when the hero is unknown.
        if (i >= static_cast<int>(skills.size()))
            showLockedSkill(cell, kind);
        else if (const SkillView& skill = skills[static_cast<std::size_t>(i)]; known)
            showSkill(cell, kind, skill);
        else
            showUnknownSkill(cell, kind, skill.icon);
    }
}
