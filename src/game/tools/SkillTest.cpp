/*
 * Adds a panel to a fight with a button for each thing the hero can be made to do. trialsOf lists
 * the blows and skills once, when the panel is made; a tap then strikes the nearest enemy with the
 * chosen one and shows the skill's data. The data appears even if no enemy is in reach.
 */
#include "game/tools/SkillTest.hpp"

#include "engine/Button.hpp"
#include "engine/Label.hpp"
#include "engine/Loop.hpp"
#include "game/battle/BattleScene.hpp"

#include <fmt/format.h>

using namespace engine;

namespace {

struct Trial
{
    std::string title;
    std::shared_ptr<Skill> skill;
    std::string blows = {}; // of the normal attack
};

} // namespace

static std::vector<Trial> trialsOf(const RoleSprite& hero, AutoSkills& autoSkills)
{
    std::vector<Trial> trials;
    if (const auto& normal = hero.normalAttack()) {
        const std::string& ani = normal->define().ani;
        // The number before the # tells how many blows there are. An animation text that starts
        // with 3# gives three trials with the blows 3#1, 3#2 and 3#3; without a # there is one
        // trial named after the animation.
        const int blows = ani.find('#') == ani.npos ? 0 : std::atoi(ani.c_str());
        for (int i = 1; i <= blows; ++i)
            trials.push_back(
                {fmt::format("attack_1_{}", i), normal, fmt::format("{}#{}", blows, i)});
        if (blows == 0) trials.push_back({ani, normal}); // it has only one
    }
    const auto add = [&](const std::shared_ptr<Skill>& skill) {
        // Empty slots are passed over, and so are skills without an animation, which would leave
        // the button without a title.
        if (skill && !skill->define().ani.empty()) trials.push_back({skill->define().ani, skill});
    };
    for (int slot = 1; slot <= 4; ++slot) add(hero.activeSkill(slot));
    for (int slot = 1; slot <= 2; ++slot) add(autoSkills.skill(slot));
    return trials;
}

static void showSkill(Node& panel, const Skill& skill)
{
    panel.setVisible(true);
    panel.get<Label>("skill_id").setText(skill.id());
    panel.get<Label>("skill_reach")
        .setText(fmt::format("Y:{}    X:{}", skill.define().target_range.text(),
                             skill.define().affect_range.text()));
    panel.get<Label>("skill_targets").setText(fmt::format("攻击人数: {}", skill.target_num()));
}

static void strike(BattleScene& fight, const Trial& trial)
{
    constexpr int width = 40; // in tiles
    constexpr int height = 10;
    RoleSprite& hero = *fight.getHero();
    RoleSprite* const enemy = hero.findTheNearestEnemy(width, height);
    // The animations have to be replaced before the attack event is handled, so that it finds the
    // chosen blow. They stay replaced afterwards.
    if (!trial.blows.empty())
        hero.normalAnimations() = AttackAnimationMgr(trial.blows, hero.armature());
    if (enemy) hero.handleEvent(Events::UserClickAttack({.target = enemy, .skill = trial.skill}));
}

void createSkillBtn(BattleScene& fight)
{
    constexpr float step = 120;
    constexpr int order = 10;
    auto& panel = fight.hud().add(loop().layouts.load("map_editor/SkillTest.ExportJson"), order);
    // Taken off the panel to serve only as a pattern: the first copy stands in its place, the next
    // ones 120 further each.
    const auto made = std::static_pointer_cast<Button>(panel.get<Button>("skill_test").remove());
    float x = made->x();
    RoleSprite& hero = *fight.getHero();
    for (const Trial& trial : trialsOf(hero, hero.autoSkills())) {
        auto& button = panel.add(copy(*made));
        button.setName(trial.title);
        button.setTitle(trial.title);
        button.setPosition(x, made->y());
        // The trial is copied into the callback because the list ends with the loop. The fight and
        // the panel are held by reference and must outlive the button.
        button.onTap([&fight, &panel, trial] {
            strike(fight, trial);
            showSkill(panel.get("skill_info"), *trial.skill);
        });
        x += step;
    }
}
