/*
 * Writes the skills of heroes and the plain attacks, one row for each level, together with the
 * effects they cause and the price of each level. skillRow lays down a row of defaults, and
 * addSkill and makeAttacks then set the columns that matter to them. effectsAt and describe both
 * scale numbers with growth::ofSkill, so that a skill's text grows along with its effects.
 * makeSkills covers what is shared, while addSkill handles one skill of a hero at a time.
 */
#include "Balance.hpp"
#include "Growth.hpp"
#include "Rewards.hpp"

#include <fmt/format.h>

#include <cmath>

// The row's key joins id and level with a comma, but the picture goes by the id alone, so all
// levels share one. The row is replaced whole, so columns must be set after this call, through the
// reference.
Json& skillRow(Content& content, const std::string& id, int level, const std::string& labelled)
{
    const std::string icon = id + ".png";
    content.looks("skill")[icon] = {{"body", pictureOf(labelled)}};
    Json& row = content.table("defineSkill")[fmt::format("{},{}", id, level)];
    row = {{"skill_id", id},
           {"level", level},
           {"cname", nameOf(labelled)},
           {"description", ""},
           {"skill_icon", icon},
           {"type", 0},
           {"ani", "attack_1_1"},
           {"player_level", 1},
           {"cost_ap", 0},
           {"cd", 0},
           {"aim_type", 1},
           {"target_type", 1},
           {"target_num", 1},
           {"affect_range", 0},
           {"target_range", 0},
           {"hit_type", 1},
           {"hit_force", 0},
           {"system_broadcast", 1},
           {"effects", Json::array()}};
    return row;
}

// "damage" in a skill's recipe is the kind of its hero: mages hurt by magic.
static std::string effectOf(const std::string& name, int occupation)
{
    if (name != "damage") return name;
    return occupation == 3 ? "m_damage" : "p_damage";
}

// Whole numbers without a decimal point.
static Json plain(double number)
{
    // The cast drops the fraction, so only a number without one compares equal: 3.0 becomes 3 and
    // 2.5 stays as it is.
    const int whole = static_cast<int>(number);
    return whole == number ? Json(whole) : Json(number);
}

static Json effectsAt(const Json& recipe, int occupation, int level)
{
    Json effects = Json::array();
    for (const auto& [name, numbers] : recipe.items()) {
        Json effect = {{"effect_id", effectOf(name, occupation)},
                       {"probability", 100},
                       {"percent", 0},
                       {"value", 0}};
        for (const auto& [column, range] : numbers.items())
            effect[column] = plain(growth::ofSkill(range, level));
        // This must follow the loop, since growth::hurry works on the percent already scaled to
        // the level.
        if (name == "as_decrease")
            effect["percent"] = std::round(growth::hurry(effect["percent"].get<double>()));
        effects.push_back(effect);
    }
    return effects;
}

// Fills "{burn.duration}" and "{targets}" in with what the skill has at a level.
static std::string describe(std::string text, const Json& kind, int level)
{
    // Each turn replaces the first brace left, until none remains. A name with a dot is looked up
    // among the effects by the recipe's own words, so "damage" and not "p_damage"; one without a
    // dot is a field of the kind itself. An unknown name makes at() throw. The percent of
    // "as_decrease" appears here as it is before growth::hurry.
    for (std::size_t open; (open = text.find('{')) != std::string::npos;) {
        const std::size_t close = text.find('}', open);
        const std::string name = text.substr(open + 1, close - open - 1);
        const std::size_t dot = name.find('.');
        const Json& number = dot == std::string::npos
                                 ? kind.at(name)
                                 : kind["effects"].at(name.substr(0, dot)).at(name.substr(dot + 1));
        text.replace(open, close - open + 1, fmt::format("{:g}", growth::ofSkill(number, level)));
    }
    return text;
}

static int targetType(const std::string& on)
{
    return on == "self" ? 0 : on == "foes" ? 1 : on == "friends" ? 2 : 3;
}

// The hero level that a skill level asks for: a step for every four levels of the hero.
static int heroLevelFor(int learned, int level)
{
    // A skill learned at hero level 10 asks for 10 + 4 * 2 = 18 at its third level.
    return std::min(balance::maxLevel, learned + 4 * (level - 1));
}

std::string addSkill(Content& content, const std::string& id, const Json& skill, int occupation,
                     int learned)
{
    const Json& skills = content.source("skills");
    const std::string name = skill["kind"];
    const bool byHand = skill.value("manual", false);
    Json kind = skills["kinds"].at(name);
    // kind is a copy, so the patch touches this skill only. Merging goes into nested objects,
    // replaces lists whole and removes what the patch sets to null, so "byHand" needs to hold only
    // the differences.
    if (byHand) kind.merge_patch(skills["byHand"].value(name, Json::object()));
    const std::string on = kind["on"];
    const bool near = occupation == 1;
    for (int level = 1; level <= skillLevels; ++level) {
        Json& row = skillRow(content, id, level, skill["name"]);
        row["description"] = skill["text"].get<std::string>() + describe(kind["text"], kind, level);
        row["type"] = byHand ? 1 : 2;
        row["ani"] = kind["movement"];
        row["player_level"] = heroLevelFor(learned, level);
        row["cd"] = kind["cd"];
        row["aim_type"] = 3;
        row["target_type"] = targetType(on);
        row["target_num"] = kind["targets"];
        row["affect_range"] = near ? 5 : 12;
        row["target_range"] = near ? 3 : 5;
        row["system_broadcast"] = level >= 5 || kind["movement"] == "skill_3" ? 2 : 1;
        row["effects"] = effectsAt(kind["effects"], occupation, level);
    }
    return id;
}

// What everybody does between skills.
static void makeAttacks(Content& content)
{
    for (const auto& [id, attack] : content.source("skills")["attacks"].items())
        for (int level = 1; level <= skillLevels; ++level) {
            Json& row = skillRow(content, id, level, attack["name"]);
            row["affect_range"] = attack["reach"][0];
            row["target_range"] = attack["reach"][1];
            row["ani"] = attack.value("ani", "attack_1_1");
            row["target_num"] = attack.value("targets", 1);
            // With occupation 0 a bare "damage" would become p_damage; other names pass through
            // effectOf unchanged.
            row["effects"] = effectsAt({{attack["damage"], {{"percent", 100}}}}, 0, level);
        }
}

static void makeEffects(Content& content)
{
    for (const auto& [id, effect] : content.source("skills")["effects"].items()) {
        Json& row = content.table("defineEffect")[id];
        row = {{"effect_id", id},
               {"name", nameOf(effect["name"])},
               {"take_type", effect.value("lasts", false) ? 2 : 1}};
        if (effect.contains("group")) {
            row["group_id"] = effect["group"];
            row["group_priority"] = effect["rank"];
        }
        content.looks("effect")[id] = {{"body", pictureOf(effect["name"])}};
    }
}

// What each level of a skill costs: coins or diamonds, and books of the hero's occupation. The last
// steps also take the book that everyone is after.
static void makeSkillCosts(Content& content)
{
    for (int occupation = 1; occupation <= 3; ++occupation)
        for (int level = 1; level <= skillLevels; ++level) {
            // Parts are "id|count", joined by "&". Occupation 1 at level 9 pays "80101|5&80201|2":
            // (9 + 1) / 2 books of its own and 9 - 7 of the other.
            std::string books = fmt::format("{}|{}", 80100 + occupation, (level + 1) / 2);
            if (level >= 8) books += fmt::format("&80201|{}", level - 7);
            const int coins = balance::round(2 * balance::coinsPerFight(heroLevelFor(1, level)));
            content.table("defineSkillUpgrade")[fmt::format("{}|{}", occupation, level)] = {
                {"role_type", occupation},
                {"level", level},
                {"coin", coins},
                {"cash", balance::round(10.0 * level * level)},
                {"books", books}};
        }
}

void makeSkills(Content& content)
{
    makeAttacks(content);
    makeEffects(content);
    makeSkillCosts(content);
}
