#pragma once

#include "rules/definitions/Values.hpp"

#include <optional>
#include <string>
#include <vector>

namespace define {

// What a skill does to those it hits. How the effect behaves stands in the table of effects.
struct SkillEffect
{
    std::string effect_id;
    std::optional<double> probability; // percent
    std::optional<double> percent;
    std::optional<double> value;
    std::optional<double> duration; // seconds

    static void columns(auto& row, auto&& column)
    {
        column("effect_id", row.effect_id);
        column("probability", row.probability);
        column("percent", row.percent);
        column("value", row.value);
        column("duration", row.duration);
    }
};

// A skill at one of its ten levels.
struct Skill
{
    int level = 0;
    std::string cname;
    std::string description;
    std::string skill_icon;
    std::optional<int> type;
    std::string ani;          // the movement that shows it
    int player_level = 0;     // what the hero needs
    std::optional<double> cd; // seconds until it can be used again
    std::optional<double> cost_ap;
    std::optional<int> aim_type;
    std::optional<int>
        target_type; // 0 the caster, 1 the enemy, 2 the caster's allies, 3 all of its side
    std::optional<int> target_num; // how many it hits at most
    Reach target_range;            // up and down
    Reach affect_range;            // ahead
    std::optional<int> hit_type;
    std::optional<double> hit_force;
    std::vector<SkillEffect> effects;
    int system_broadcast = 0; // 2 tells everybody who has learnt it

    static void columns(auto& row, auto&& column)
    {
        column("level", row.level);
        column("cname", row.cname);
        column("description", row.description);
        column("skill_icon", row.skill_icon);
        column("type", row.type);
        column("ani", row.ani);
        column("player_level", row.player_level, 0);
        column("cd", row.cd);
        column("cost_ap", row.cost_ap);
        column("aim_type", row.aim_type);
        column("target_type", row.target_type);
        column("target_num", row.target_num);
        column("target_range", row.target_range);
        column("affect_range", row.affect_range);
        column("hit_type", row.hit_type);
        column("hit_force", row.hit_force);
        column("effects", row.effects);
        column("system_broadcast", row.system_broadcast, 0);
    }
};

} // namespace define
