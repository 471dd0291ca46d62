#include "Rewards.hpp"
#include "Stages.hpp"

#include <fmt/format.h>

// The hell dungeon: cities that are towers of floors, each floor a row of roads to fight along.

constexpr int hell = 3; // the chapters' type
constexpr int floors = 5;

// A city on its way into the tables.
struct City
{
    const Json& source;
    int id;
    int chapter;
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

// Roads differ in how they are fought, and the last of a floor is its boss's.
static Json roadOf(const Json& city, int floor, int road, int roads)
{
    static const struct
    {
        const char *kind, *waves;
    } ways[] = {{"defend", "pincer"},
                {"rush", "gauntlet"},
                {"defend", "parade"},
                {"defend", "flood"},
                {"rush", "fortress"}};
    const auto& way = ways[(floor + road) % 5];
    const bool last = road == roads;
    return {{"name", fmt::format("第{}路", road)},
            {"about", city["about"]},
            {"field", city["field"]},
            {"foes", city["foes"]},
            {"captain", city["boss"]},
            {"boss", city["boss"]},
            {"loot", last ? city["loot"] : Json::array()},
            {"kind", last ? "boss" : way.kind},
            {"waves", last ? "throne" : way.waves}};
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
                             .crowd = 1 + 0.1 * storey,
                             .tries = 1};
        content.table("defineSection")[std::to_string(plan.id)] =
            stageRow(content, plan, roadOf(city.source, storey, road, roads));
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
static void addCity(Content& content, const City& city, int number)
{
    const bool first = content.table("defineCity").empty();
    content.table("defineCity")[std::to_string(city.id)] = {
        {"city_id", city.id},          {"type", hell},
        {"chapter_id", city.chapter},  {"priority", number},
        {"name", city.source["name"]}, {"img", city.picture},
        {"lvRequire", city.level},     {"unlockStar", first ? 0 : 2 * number},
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
            addCity(content, {source, city, id, level, fmt::format("st{}_mapMid.png", id), loot},
                    number);
        }
    }
}
