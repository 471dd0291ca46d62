#include "Rewards.hpp"
#include "Stages.hpp"

#include <fmt/format.h>

#include <array>

// The hell dungeon: cities that are towers of floors, each floor a row of roads to fight along.

constexpr int hell = 3; // the chapters' type
constexpr int floors = 5;

// A city on its way into the tables.
struct City
{
    const Json& source;
    int id;
    int chapter;
    int number; // on its chapter's map
    int level;
    std::string picture;
    std::string loot; // for those who look at it from outside
};

// "type|id|num" of each reward, joined by "&".
static std::string shown(const Json& rewardRows)
{
    std::string text;
    for (const Json& row : rewardRows)
        text += fmt::format("{}{}|{}|{}", text.empty() ? "" : "&", row["type"].get<int>(),
                            row["id"].get<int>(), row["num"].get<int>());
    return text;
}

// How a city is fought and what its roads give more of. The map tells players so, in this order.
struct Way
{
    const char* kind;
    std::array<const char*, 2> waves; // in turn
    const char* gift;
    double crowd = 1; // so that no way is harder than another
};
static const Way& wayOf(const City& city)
{
    static const std::array ways{
        Way{"defend", {"swarm", "flood"}, "小瓶经验水 2", 0.83},  // small fry without end
        Way{"defend", {"raid", "ambush"}, "扫荡券 5", 0.7},       // and some who pounce
        Way{"defend", {"siege", "parade"}, "竹篮宝箱 1", 1.05},   // led to the gate
        Way{"boss", {"lair", "throne"}, "金币抽奖券 2", 0.95},    // a boss among his own
        Way{"rush", {"fortress", "gauntlet"}, "小鱼干 2", 1.05},  // their gate is stormed
        Way{"boss", {"court", "assault"}, "路边的小花 2", 0.85}}; // a boss who comes for ours
    return ways[static_cast<std::size_t>(city.number - 1) % ways.size()];
}

// A floor may end with a soul of the hero whom the city is known for, the last one surely with
// three of them.
static Json roadOf(const City& city, int storey, int road, int roads)
{
    const Way& way = wayOf(city);
    std::string loot = road == roads ? city.source["loot"][0] : Json(way.gift);
    if (road == roads && storey == floors) loot += " 3";
    return {{"name", fmt::format("第{}路", road)},
            {"about", city.source["about"]},
            {"field", city.source["field"]},
            {"foes", city.source["foes"]},
            {"captain", city.source["boss"]},
            {"boss", city.source["boss"]},
            {"loot", {loot}},
            {"kind", way.kind},
            {"waves", way.waves[static_cast<std::size_t>(storey + road) % way.waves.size()]}};
}

static void addRoads(Content& content, const City& city, int floor, int storey, int level)
{
    const int roads = 2 + (storey + 1) / 2;
    for (int road = 1; road <= roads; ++road) {
        const StagePlan plan{.id = 1000000 + floor * 100 + road,
                             .chapter = city.chapter,
                             .chapterType = hell,
                             .floor = floor,
                             .level = level,
                             .crowd = wayOf(city).crowd * (1 + 0.1 * storey),
                             .tries = 1};
        const Json source = roadOf(city, storey, road, roads);
        Json& row = content.table("defineSection")[std::to_string(plan.id)];
        row = stageRow(content, plan, source);
        // However it is fought, the end of a floor pays best.
        row["displayReward"] = lootOf(content, level, plan.id, source["loot"], road == roads);
    }
}

// Floors are numbered through all cities, since the ids of roads are built on them.
static void addFloor(Content& content, const City& city, int storey)
{
    Json& table = content.table("defineFloor");
    const int floor = static_cast<int>(table.size()) + 1;
    const int level = city.level + storey / 2;
    table[std::to_string(floor)] = {
        {"floor_id", floor},         {"city_id", city.id},
        {"priority", storey},        {"name", fmt::format("第{}层", storey)},
        {"img", city.picture},       {"lvRequire", level},
        {"unlockStar", 0},           {"remark", city.source["about"]},
        {"displayReward", city.loot}};
    addRoads(content, city, floor, storey, level);
}

// The first city is open; each further one costs more of the stars that were won in the story.
static void addCity(Content& content, const City& city)
{
    const bool first = content.table("defineCity").empty();
    content.table("defineCity")[std::to_string(city.id)] = {
        {"city_id", city.id},          {"type", hell},
        {"chapter_id", city.chapter},  {"priority", city.number},
        {"name", city.source["name"]}, {"img", city.picture},
        {"lvRequire", city.level},     {"unlockStar", first ? 0 : 2 * city.number},
        {"energyRequire", 10},         {"remark", city.source["about"]},
        {"displayReward", city.loot}};
    for (int storey = 1; storey <= floors; ++storey) addFloor(content, city, storey);
}

void makeHell(Content& content)
{
    for (const Json& chapter : content.source("chapters/hell")) {
        const int id = chapter["id"];
        addChapter(content, id, hell, chapter);
        int number = 0;
        for (const Json& source : chapter["cities"]) {
            const int level = levelAt(chapter["levels"], static_cast<std::size_t>(number),
                                      chapter["cities"].size() + 1);
            ++number;
            const int city = 30000 + (id - 6) * 100 + number;
            const std::string loot = shown(lootOf(content, level, city, source["loot"], true));
            addCity(content,
                    {source, city, id, number, level, fmt::format("st{}_mapMid.png", id), loot});
        }
    }
}
