#pragma once

#include "rules/definitions/Effect.hpp"
#include "rules/definitions/Skill.hpp"

#include <memory>
#include <optional>
#include <string>
#include <vector>

// What a skill does to somebody, with the manners of its effect.
struct SkillEffect : define::SkillEffect, define::Effect
{
    // Of what a skill has dealt or somebody has, its share and what comes on top.
    double of(double amount) const
    {
        return amount * percent.value_or(0) * 0.01 + value.value_or(0);
    }
    // What it heals: a share of a whole, or else so many points.
    double healing(double whole) const
    {
        return percent.value_or(0) > 0 ? whole * *percent * 0.01 : value.value_or(0);
    }
};

// A skill at a level, in the hands of one figure, who knows when it was used last.
class Skill
{
public:
    // Nothing for a skill that isn't defined. Below the first level it is the first.
    static std::shared_ptr<Skill> create(const std::string& id, int level);

    const std::string& id() const { return _id; }
    const define::Skill& define() const { return *_row; }
    int type() const { return _row->type.value_or(0); } // see Consts::SkillType
    int target_num() const { return _row->target_num.value_or(1); }
    const std::vector<SkillEffect>& effects() const { return _effects; }

    // On the fight's own time. One that was never used is ready at once.
    void setLastUseTime(double now) { last_use_time = now; }
    bool ready(double now) const { return now >= readyAt(); }
    double readyAt() const { return last_use_time ? *last_use_time + _row->cd.value_or(0) : 0; }

private:
    Skill(const std::string& id, const define::Skill& row);

    std::string _id;
    const define::Skill* _row;
    std::vector<SkillEffect> _effects;
    std::optional<double> last_use_time;
};
