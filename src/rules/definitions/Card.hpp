#pragma once

#include "rules/definitions/Attributes.hpp"

#include <optional>
#include <string>
#include <vector>

namespace define {

// What only monsters have.
struct ExtraMonster
{
    std::optional<int> mst_type; // how it thinks, and whether it is a boss
    std::optional<int> mst_lv;
    std::optional<int> mst_destruct; // what it takes off the headquarters it reaches
    std::optional<int> mst_reward_energy;
    std::optional<int> mst_reward_cash;
    std::vector<Reward> mst_reward;

    static void columns(auto& row, auto&& column)
    {
        column("mst_type", row.mst_type);
        column("mst_lv", row.mst_lv);
        column("mst_destruct", row.mst_destruct);
        column("mst_reward_energy", row.mst_reward_energy);
        column("mst_reward_cash", row.mst_reward_cash);
        column("mst_reward", row.mst_reward);
    }
};

struct DecomposeSetting
{
    int item_id = 0; // the hero's soul

    static void columns(auto& row, auto&& column) { column("item_id", row.item_id); }
};

// A hero or a monster at one star. The same card type has a row for each star.
struct Card : Attributes
{
    int card_type = 0;
    int star = 0;
    std::string card_name;
    std::string description;
    int role_type = 0;             // 1 warrior, 2 hunter, 3 mage
    int lead_type = 0;             // 1 main hero, 2 mercenary, 3 monster, 4 pet
    std::optional<int> model_icon; // number of the pictures and the armature
    std::string name_icon;
    std::string normal_attack; // skill ids, here and below
    std::vector<std::string> active_skills;
    std::vector<std::string> auto_skills;
    std::vector<std::string> passive_skills;
    std::optional<ExtraMonster> extra_monster;
    std::optional<DecomposeSetting> decompose_setting;

    // The key of a card's row, which also names the role in battle. Numbers that no card has may
    // come from the server; they give a key without a row.
    static int id(int star, int card_type)
    {
        return static_cast<int>(static_cast<unsigned>(star) * 10000 +
                                static_cast<unsigned>(card_type));
    }

    static void columns(auto& row, auto&& column)
    {
        column("card_type", row.card_type);
        column("star", row.star);
        column("card_name", row.card_name);
        column("description", row.description);
        column("role_type", row.role_type);
        column("lead_type", row.lead_type);
        column("model_icon", row.model_icon);
        column("name_icon", row.name_icon);
        column("normal_attack", row.normal_attack);
        column("active_skills", row.active_skills);
        column("auto_skills", row.auto_skills);
        column("passive_skills", row.passive_skills);
        column("extra_monster", row.extra_monster);
        column("decompose_setting", row.decompose_setting);
        Attributes::columns(row, column);
    }
};

} // namespace define
