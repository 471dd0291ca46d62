/*
 * Describes a pet at one star: its own columns, its bonuses for the main hero, and the attributes
 * it inherits. One column list covers them all for reading, updating and writing.
 */
#pragma once

#include "rules/definitions/Attributes.hpp"

#include <optional>
#include <string>
#include <vector>

namespace define {

// A pet at one star.
struct Pet : Attributes
{
    int pet_id = 0;
    std::string pet_name;
    int pet_type = 0; // 1 attacks with force, any other with magic
    int lead_type = 4;
    std::string pet_icon;
    // Stays empty if the column is absent, which keeps that apart from a model 0.
    std::optional<int> model_icon;
    std::string active_skill;
    // The column may be a JSON list or one text with commas: "11,12" gives two entries.
    std::vector<std::string> passive_skills;
    double mood_recovery_time = 0; // minutes for a point
    int fight_mood_cost = 0;

    // What it adds to the main hero, in ten-thousandths.
    double maincard_as_add = 0;
    double maincard_ms_add = 0;
    double maincard_hp_add = 0;
    double maincard_pa_add = 0;
    double maincard_ma_add = 0;
    double maincard_arm_add = 0;
    double maincard_mr_add = 0;

    // The star comes first, with nothing in between: star 3 of pet 12 has the key "312".
    static std::string key(int star, int pet_id)
    {
        return std::to_string(star).append(std::to_string(pet_id));
    }

    static void columns(auto& row, auto&& column)
    {
        column("pet_id", row.pet_id);
        column("pet_name", row.pet_name);
        column("pet_type", row.pet_type);
        // An absent column sets 4, the same as the member's initial value; change both together.
        column("lead_type", row.lead_type, 4);
        column("pet_icon", row.pet_icon);
        column("model_icon", row.model_icon);
        column("active_skill", row.active_skill);
        column("passive_skills", row.passive_skills);
        column("mood_recovery_time", row.mood_recovery_time);
        column("fight_mood_cost", row.fight_mood_cost);
        column("maincard_as_add", row.maincard_as_add, 0);
        column("maincard_ms_add", row.maincard_ms_add, 0);
        column("maincard_hp_add", row.maincard_hp_add, 0);
        column("maincard_pa_add", row.maincard_pa_add, 0);
        column("maincard_ma_add", row.maincard_ma_add, 0);
        column("maincard_arm_add", row.maincard_arm_add, 0);
        column("maincard_mr_add", row.maincard_mr_add, 0);
        // The list here hides the inherited one, so it has to be called by name. Without this call
        // the attributes would be neither read nor written.
        Attributes::columns(row, column);
    }
};

} // namespace define
