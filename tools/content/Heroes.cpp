#include "Growth.hpp"
#include "Rewards.hpp"

#include <fmt/format.h>

#include <stdexcept>

// The roles of the game: who they are, how they look, what they can do, and how they grow.

enum LeadType
{
    Main = 1,
    Slave = 2,
    Monster = 3
};

static std::string roleId(int star, int type)
{
    return fmt::format("{}{:04}", star, type);
}

static Json identity(const Json& figure, int star, int type, LeadType lead)
{
    return {{"star", star},
            {"card_type", type},
            {"card_name", figure["name"]},
            {"description", ""},
            {"role_type", figure.value("role", 1)},
            {"lead_type", lead},
            {"model_icon", figure["model"]},
            {"name_icon", figure["model"]},
            {"active_skills", ""},
            {"auto_skills", ""},
            {"passive_skills", ""},
            {"normal_attack", ""},
            {"extra_monster", ""},
            {"decompose_setting", ""}};
}

static std::string modelName(const Json& figure)
{
    return fmt::format("{:03}", figure["model"].get<int>());
}

// Whoever throws or casts something shows it in the roster.
static std::string attackOf(const Json& figure)
{
    if (!figure.contains("look") || !figure["look"].contains("shot")) return "attack_blade";
    return figure["role"] == 3 ? "attack_spell" : "attack_shot";
}

// The great ones make the earth shake under the whole team.
static std::string attackOf(const Json& figure, Ai ai)
{
    if (ai != Ai::bigBoss) return attackOf(figure);
    return figure["role"] == 3 ? "attack_curse" : "attack_quake";
}

// The pictures of a model, and what its movements sound like. The frame is the one on which the
// blow lands or the shot leaves.
static void addModel(Content& content, const Json& figure)
{
    if (!figure.contains("look")) return;
    content.looks("hero")[modelName(figure)] = figure["look"];
    const std::string voice = attackOf(figure).substr(7);
    // Shots are half of what is heard in a fight, so they don't all sound the same.
    const auto blow = [&](int movement) {
        const int model = figure["model"];
        return "attack_" + voice +
               (voice == "shot" ? fmt::format("_{}", (model + movement) % 3 + 1) : "");
    };
    content.table("defineHeroEffectAudio")[modelName(figure)] = {
        {"attack_1_1", {{"frameNum", 18}, {"music", blow(1)}}},
        {"attack_1_2", {{"frameNum", 18}, {"music", blow(2)}}},
        {"skill_1", {{"frameNum", 24}, {"music", "skill_" + voice}}},
        {"skill_2", {{"frameNum", 24}, {"music", "skill_help"}}},
        {"skill_3", {{"frameNum", 36}, {"music", "skill_storm"}}}};
}

// Ids of a list of skills, which are numbered on from the given one. Each opens at a level of its
// own.
static Json addSkills(Content& content, const std::string& name, int number, Json skills,
                      int occupation, bool manual)
{
    static constexpr int chosen[] = {1, 5, 14, 24}, automatic[] = {5, 15};
    const int* learned = manual ? chosen : automatic;
    Json ids = Json::array();
    for (Json& skill : skills) {
        skill["manual"] = manual;
        ids.push_back(
            addSkill(content, fmt::format("{}_{}", name, number++), skill, occupation, *learned++));
    }
    return ids;
}

static void addHero(Content& content, const Json& figure, LeadType lead, Json skills)
{
    const int type = figure["id"];
    const Json& hero = content.source("heroes")[std::to_string(type)];
    for (int star = 1; star <= growth::stars; ++star) {
        Json row = identity(figure, star, type, lead);
        row["description"] = hero["text"];
        row["normal_attack"] = attackOf(figure);
        row.update(skills);
        if (figure.contains("soul")) row["decompose_setting"] = {{"item_id", figure["soul"]}};
        row.update(growth::heroColumns(figure["role"], hero["build"], star, figure.value("rare", 1),
                                       lead == Main));
        content.table("defineCard")[roleId(star, type)] = row;
    }
    addModel(content, figure);
    content.looks("hero")[modelName(figure)]["rank"] = lead == Main ? 4 : figure["rare"].get<int>();
}

// The skills of a main hero are called after the occupation: warrior, hunter, mage. 2 and 3 come by
// themselves, 4 to 7 are the player's.
static void makeMainHeroes(Content& content)
{
    static const char* names[] = {"", "skill_zs", "skill_lr", "skill_fs"};
    for (const Json& figure : content.source("roster")["main"]) {
        const Json& hero = content.source("heroes")[std::to_string(figure["id"].get<int>())];
        const int role = figure["role"];
        addHero(
            content, figure, Main,
            {{"auto_skills", addSkills(content, names[role], 2, hero["auto"], role, false)},
             {"active_skills", addSkills(content, names[role], 4, hero["active"], role, true)}});
    }
}

static void makeMercenaries(Content& content)
{
    for (const Json& figure : content.source("roster")["mercenaries"]) {
        const int type = figure["id"], role = figure["role"];
        const std::string name = fmt::format("skill_{}", type);
        const Json& skills = content.source("heroes")[std::to_string(type)]["auto"];
        addHero(content, figure, Slave,
                {{"auto_skills", addSkills(content, name, 1, skills, role, false)}});
    }
}

// Townspeople never fight, but whoever speaks has a name in this table. The headquarters fall by
// the stage's count of hits, not by health of their own.
static void makeBystanders(Content& content)
{
    for (const Json& figure : content.source("roster")["folk"]) {
        const int type = figure["id"];
        Json& row = content.table("defineCard")[roleId(1, type)];
        row = identity(figure, 1, type, Monster);
        row.update(growth::monsterColumns(1, 1, Ai::walks));
        addModel(content, figure);
    }
    for (const Json& figure : content.source("roster")["headquarters"]) {
        const int id = figure["id"];
        const bool enemy = id == 12999;
        Json& row = content.table("defineCard")[std::to_string(id)];
        row = identity(figure, 1, id % 10000, Monster);
        row.update(growth::monsterColumns(1, 1, Ai::walks));
        row["base_hp"] = 1000000;
        row["base_ms"] = 0;
        row["extra_monster"]["mst_type"] = enemy ? 21 : 22;
        if (figure.contains("look")) content.looks("hero")[modelName(figure)] = figure["look"];
    }
}

static const Json& monsterOfRoster(const Json& roster, int id)
{
    for (const char* group : {"monsters", "bosses", "worldBosses", "bonuses"})
        for (const Json& monster : roster[group])
            if (monster["id"] == id) return monster;
    throw std::runtime_error(fmt::format("roster.json: no monster {}", id));
}

int monsterAt(Content& content, int monster, int level, Ai ai)
{
    const int star = level / 10 + 1;
    const int type = (static_cast<int>(ai) + 2) * 1000 + monster * 10 + level % 10;
    Json& row = content.table("defineCard")[roleId(star, type)];
    if (row.is_null()) {
        const Json& figure = monsterOfRoster(content.source("roster"), monster);
        row = identity(figure, star, type, Monster);
        row["normal_attack"] = attackOf(figure, ai);
        row.update(growth::monsterColumns(figure.value("role", 1), level, ai));
    }
    return star * 10000 + type;
}

static void makeLevels(Content& content)
{
    for (const int lead : {1, 2, 4})
        for (int level = 1; level <= growth::levels; ++level)
            content.table("defineUpgrade")[fmt::format("{}|{}", lead, level)] = {
                {"lead_type", lead}, {"level", level}, {"exp", growth::experience(level)}};
}

// A star takes full slots of souls, or diamonds for every soul that is missing. Full slots of plain
// souls make it certain; souls of heroes with more stars count for more.
static void makeStars(Content& content)
{
    struct Step
    {
        int slots, capacity, coins, cash, cashPerPoint;
    };
    static const Step steps[] = {{2, 5, 5000, 20, 1},      {3, 8, 20000, 60, 3},
                                 {4, 10, 80000, 120, 8},   {6, 15, 250000, 200, 18},
                                 {8, 20, 800000, 400, 40}, {8, 20, 0, 0, 0}};
    for (int star = 1; star <= growth::stars; ++star) {
        const Step& step = steps[star - 1];
        Json& row = content.table("defineStarUpgrade")[std::to_string(star)];
        row = {{"star", star},
               {"soul_slot", step.slots},
               {"soul_capcity", step.capacity},
               {"coin_cost", step.coins},
               {"fixed_cash", step.cash},
               {"centile_value", step.cashPerPoint}};
        for (int soul = 1; soul <= growth::stars; ++soul)
            row[fmt::format("star{}_soul", soul)] = 100.0 * soul / (step.slots * step.capacity);
    }
}

void makeHeroes(Content& content)
{
    makeSkills(content);
    makeMainHeroes(content);
    makeMercenaries(content);
    makeBystanders(content);
    makeLevels(content);
    makeStars(content);
    makeCompanions(content);
    for (const char* group : {"monsters", "bosses", "worldBosses", "bonuses"})
        for (const Json& figure : content.source("roster")[group]) addModel(content, figure);
}
