#include "Stages.hpp"

#include "Balance.hpp"
#include "Growth.hpp"
#include "Rewards.hpp"

#include <fmt/format.h>

#include <algorithm>
#include <map>
#include <stdexcept>

// The kinds of stages in the game's numbers: what wins it, how it stands on the map, how long it
// may last, and what it pays compared with a plain one.
struct Kind
{
    int winType;  // 0 plain, 1 attack, 2 defence
    int drawType; // 1 small, 2 bonus, 3 great, 4 boss
    int seconds;
    double coins = 1;
};

static constexpr int attack = 1;
static constexpr int defence = 2;

static const Kind& kindOf(const std::string& name)
{
    static const std::map<std::string, Kind> kinds = {
        {"defend", {2, 3, 180}},    {"defend-small", {2, 1, 150, 0.8}},
        {"rush", {1, 3, 200}},      {"rush-small", {1, 1, 180, 0.8}},
        {"bonus", {2, 2, 60, 2.5}}, {"boss", {2, 4, 270, 1.5}},
        {"duel", {0, 1, 180}},      {"gate", {0, 3, 240}}};
    const auto found = kinds.find(name);
    if (found == kinds.end()) throw std::runtime_error("no kind of stage called " + name);
    return found->second;
}

// The speaker of a line in the game's words: "main" is the player, all others go by their model.
static std::string speaker(Content& content, const std::string& name)
{
    if (name == "我") return "main";
    for (const auto& [group, figures] : content.source("roster").items())
        for (const Json& figure : figures)
            if (figure["name"] == name) return fmt::format("hero_{}", figure["model"].get<int>());
    throw std::runtime_error("roster.json: nobody called " + name);
}

// Lines are written "speaker：text". Scene 1 is spoken before the fight, scene 3 after a victory.
static std::string dialogOf(Content& content, const Json& stage)
{
    static const std::string colon = "：";
    std::string text;
    int order = 0;
    for (const auto& [moment, scene] : {std::pair{"before", 1}, std::pair{"after", 3}})
        for (const std::string line : stage.value(moment, Json::array())) {
            const std::size_t at = line.find(colon);
            if (at == line.npos || line.find_first_of("|&/\"") != line.npos)
                throw std::runtime_error("not a line that a stage can speak: " + line);
            text +=
                fmt::format("{}{}|{}|{}|\"{}\"", text.empty() ? "" : "&", scene, ++order,
                            speaker(content, line.substr(0, at)), line.substr(at + colon.size()));
        }
    return text;
}

static define::Headquarters headquarters(const char* name, Place place, int health)
{
    return {"0", name, Battlefield::around(place), 10, health};
}

// A stage may say what the player's own withstands.
static int ownHeadquartersHealth(int level, const Json& stage)
{
    return stage.value("gate", 15 + level / 10 * 2);
}

// A blow takes one point off the enemy's, however strong it is, and a team lands about two a
// second. Players who storm each other's have the same to lose.
static int enemyHeadquartersHealth(int level, const Kind& kind, const Json& stage)
{
    const bool between = kind.winType == attack && stage.value("door", false);
    return between ? ownHeadquartersHealth(level, stage) : 15 + level / 3;
}

Json lootOf(Content& content, int level, int number, const Json& own, bool great)
{
    static const char* drinks[] = {"小瓶经验水", "大瓶经验水"};
    static const char* books[] = {"战士之书", "猎人之书", "法师之书"};

    Json chances = Json::object();
    for (const std::string name : own)
        chances[name] = name.find(' ') != name.npos ? 100
                        : great                     ? 50
                                                    : 25; // a counted one is sure
    chances[fmt::format("强化石 {}", 1 + level / 8)] = 60;
    // Who is nearly grown up has no use for experience, but for the last steps of his skills.
    constexpr int grown = 40;
    if (level < grown)
        chances[fmt::format("{} 1", drinks[level / 20])] = 40;
    else
        chances["绝学·上册"] = 3;
    chances[books[number % 3]] = 15;

    // Stages take turns with the slots, so that whoever lacks a ring knows where to look.
    Json fitting = Json::array();
    for (const auto& [id, piece] : content.table("defineEquip").items())
        if (piece["quality"] == std::min(1 + level / 10, 5) && piece["is_sellable"] == 1)
            fitting.push_back(piece["name"]);
    const std::string drop = fitting[static_cast<std::size_t>(number) % fitting.size()];
    chances[drop] = great ? 30 : 12;

    return prizes(content, chances);
}

static define::Waves enemies(Content& content, const Battlefield& field, const StagePlan& plan,
                             const Json& stage)
{
    Cast cast;
    cast.foes = stage.value("foes", std::vector<std::string>());
    cast.captain = stage.value("captain", "");
    cast.boss = stage.value("boss", "");
    cast.level = plan.level;
    cast.bossLevel = stage.value("bossLevel", plan.level + 2);
    cast.crowd = plan.crowd;
    const std::string waves = stage.value("waves", "");
    if (waves.empty()) return {}; // players fight players here, or nobody fights at all
    if (waves == "doubles") return doublesOf(content, cast.boss, cast.level);
    define::Waves all = waves == "endless" ? endlessWaves(content, field, cast, stage["bosses"])
                                           : wavesOf(content, waves, field, cast);
    // Nobody is seen there, and players don't like to wait.
    constexpr double outOfSight = 0.4;
    if (kindOf(stage["kind"]).winType == defence) beginOnTheWay(all, field, outOfSight);
    return all;
}

Json stageRow(Content& content, const StagePlan& plan, const Json& stage)
{
    const Kind& kind = kindOf(stage["kind"]);
    const Battlefield field(content, stage["field"]);
    const Place home = field.ours();
    const bool great = kind.drawType >= 3;
    Json row = {
        {"section_id", plan.id},
        {"section_name", stage["name"]},
        {"chapter_id", plan.chapter},
        {"type", plan.chapterType},
        {"floor_id", plan.floor},
        {"timesPerDay", plan.tries},
        {"lvRequire", std::max(1, plan.level - 2)},
        {"energyRequire", balance::energyPerFight(plan.level)},
        {"remark", stage["about"]},
        {"starRule", std::to_string(kind.winType == defence ? 1 : 2)},
        {"winType", std::to_string(kind.winType)},
        {"drawType", std::to_string(kind.drawType)},
        {"playSecond", std::to_string(stage.value("seconds", kind.seconds))},
        {"dialog", dialogOf(content, stage)},
        {"tmx_id", field.id()},
        {"map", field.id()},
        {"goddess_id", kind.winType == defence && great ? stage.value("goddess", plan.goddess) : 0},
        {"hqInfo", headquarters("大本营", home, ownHeadquartersHealth(plan.level, stage)).text()},
        {"enemyHqInfo",
         headquarters("敌营", field.theirs(), enemyHeadquartersHealth(plan.level, kind, stage))
             .text()},
        {"heroBirthPosition", Battlefield::around({home.x + 6 * Battlefield::tile, home.y}).text()},
        {"enemyLine", field.line()},
        {"enemySetting", enemies(content, field, plan, stage).text()},
        {"xpReward",
         std::max(balance::leastExperience, balance::round(growth::experience(plan.level) /
                                                           balance::fightsPerLevel(plan.level)))},
        {"coinReward", balance::round(balance::coinsPerFight(plan.level) * kind.coins)},
        {"cashReward", great ? 10 : 5},
        {"displayReward", lootOf(content, plan.level, plan.id, stage.value("loot", Json::array()),
                                 kind.drawType == 4)}};
    // What is behind a door has rewards of its own.
    if (stage.value("door", false))
        row.update({{"xpReward", 0},
                    {"coinReward", 0},
                    {"cashReward", 0},
                    {"displayReward", Json::array()}});
    return row;
}
