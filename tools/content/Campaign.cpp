#include "Rewards.hpp"
#include "Stages.hpp"

#include <fmt/format.h>

#include <cmath>

// The campaign: chapters with their stages, the cities of hell, the pastimes of heaven, and the
// grounds on which players meet.

static void addChapter(Content& content, int id, int type, const Json& chapter)
{
    const std::string picture = fmt::format("st{}_mapMid.png", id);
    content.table("defineChapter")[std::to_string(id)] = {{"chapter_id", id},
                                                          {"chapter_name", chapter["name"]},
                                                          {"type", type},
                                                          {"prev_id", chapter.value("prev", 0)},
                                                          {"next_id", chapter.value("next", 0)},
                                                          {"img", picture}};
}

// Between two levels, evenly.
static int levelAt(const Json& levels, std::size_t step, std::size_t steps)
{
    return static_cast<int>(std::lround(std::lerp(
        levels[0].get<double>(), levels[1].get<double>(),
        static_cast<double>(step) / static_cast<double>(std::max<std::size_t>(steps - 1, 1)))));
}

static void makeStory(Content& content)
{
    for (int id = 1; id <= 6; ++id) {
        const Json& chapter = content.source(fmt::format("chapters/{}", id));
        const int type = chapter["type"];
        addChapter(content, id, type, chapter);
        const Json& stages = chapter["stages"];
        for (std::size_t i = 0; i < stages.size(); ++i) {
            StagePlan plan;
            plan.id = type * 10000 + id * 100 + static_cast<int>(i) + 1;
            plan.chapter = id;
            plan.chapterType = type;
            plan.level = levelAt(chapter["levels"], i, stages.size());
            plan.crowd = (type == 2 ? 1.3 : 1) +
                         0.5 * static_cast<double>(i) / static_cast<double>(stages.size());
            plan.tries = chapter.value("tries", 0);
            plan.goddess = chapter.value("goddess", 0);
            content.table("defineSection")[std::to_string(plan.id)] =
                stageRow(content, plan, stages[i]);
        }
    }
}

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

// Floors are numbered through all cities, since the ids of roads are built on them.
static void makeHell(Content& content)
{
    constexpr int hell = 3, floors = 5;
    int floor = 0;
    for (const Json& chapter : content.source("chapters/hell")) {
        const int chapterId = chapter["id"];
        addChapter(content, chapterId, hell, chapter);
        const Json& cities = chapter["cities"];
        for (std::size_t i = 0; i < cities.size(); ++i) {
            const Json& city = cities[i];
            const int number = static_cast<int>(i) + 1;
            const int cityId = 30000 + (chapterId - 6) * 100 + number;
            const int cityLevel = levelAt(chapter["levels"], i, cities.size() + 1);
            const std::string picture = fmt::format("st{}_mapMid.png", chapterId);
            const std::string loot = shown(lootOf(content, cityLevel, cityId, city["loot"], true));
            content.table("defineCity")[std::to_string(cityId)] = {
                {"city_id", cityId},
                {"type", hell},
                {"chapter_id", chapterId},
                {"priority", number},
                {"name", city["name"]},
                {"img", picture},
                {"lvRequire", cityLevel},
                {"unlockStar", (chapterId - 7) * 60 + static_cast<int>(i) * 10},
                {"energyRequire", 10},
                {"remark", city["about"]},
                {"displayReward", loot}};
            for (int storey = 1; storey <= floors; ++storey) {
                ++floor;
                const int level = cityLevel + storey / 2;
                content.table("defineFloor")[std::to_string(floor)] = {
                    {"floor_id", floor},    {"city_id", cityId},
                    {"priority", storey},   {"name", fmt::format("第{}层", storey)},
                    {"img", picture},       {"lvRequire", level},
                    {"unlockStar", 0},      {"remark", city["about"]},
                    {"displayReward", loot}};
                const int roads = 2 + (storey + 1) / 2;
                for (int road = 1; road <= roads; ++road) {
                    StagePlan plan{.id = 1000000 + floor * 100 + road,
                                   .chapter = chapterId,
                                   .chapterType = hell,
                                   .floor = floor,
                                   .level = level,
                                   .crowd = 1 + 0.1 * storey,
                                   .tries = 1};
                    content.table("defineSection")[std::to_string(plan.id)] =
                        stageRow(content, plan, roadOf(city, storey, road, roads));
                }
            }
        }
    }
}

// Chapters whose stages are named one by one, each with a level of its own.
static void makePlaces(Content& content, const std::string& source)
{
    for (const Json& chapter : content.source(source)) {
        const int type = chapter.value("type", 6);
        addChapter(content, chapter["id"], type, chapter);
        for (const auto& [id, stage] : chapter["stages"].items()) {
            StagePlan plan{.id = std::stoi(id),
                           .chapter = chapter["id"],
                           .chapterType = type,
                           .level = stage["level"],
                           .tries = stage.value("tries", 0)};
            content.table("defineSection")[id] = stageRow(content, plan, stage);
        }
    }
}

// The dots that join the stages on a chapter's map: three between each and the next. Stages stand
// in three rows that are walked like a meadow that is mown; "stagePlaces" has their places.
static void makePaths(Content& content)
{
    std::map<int, int> stages;
    for (const auto& [id, row] : content.table("defineSection").items())
        if (row["type"] != 3) ++stages[row["chapter_id"].get<int>()];
    for (const auto& [id, city] : content.table("defineCity").items())
        ++stages[city["chapter_id"].get<int>()];

    for (const auto& [chapter, count] : stages) {
        const int perRow = (count + 2) / 3;
        const auto placeOf = [&](int i) {
            const int row = i / perRow,
                      column = row % 2 == 0 ? i % perRow : perRow - 1 - i % perRow;
            const double x = 140 + 1050.0 * (column + 0.5) / perRow;
            return Json{{"x", std::lround(x)},
                        {"y", 560 - 175 * row + std::lround(25 * std::sin(x / 130))}};
        };
        Json places = Json::array(), paths = Json::array();
        for (int i = 0; i < count; ++i) places.push_back(placeOf(i));
        for (std::size_t i = 1; i < places.size(); ++i) {
            paths.push_back(Json::array());
            for (const double share : {0.3, 0.5, 0.7}) {
                Json dot = Json::object();
                for (const char* axis : {"x", "y"})
                    dot[axis] = std::lround(std::lerp(places[i - 1][axis].get<double>(),
                                                      places[i][axis].get<double>(), share));
                paths.back().push_back(dot);
            }
        }
        content.table("definePos")[std::to_string(chapter)] = paths;
        content.table("stagePlaces")[std::to_string(chapter)] = places;
    }
}

static void makeWorldBosses(Content& content)
{
    int number = 1;
    for (const Json& boss : content.source("roster")["worldBosses"]) {
        const Json shown = {"烫金宝箱 1", "绝学・上册 1", fmt::format("强化石 {}", 50 * number),
                            "抽奖券 5"};
        content.table("defineWorldBoss")[std::to_string(number++)] = {
            {"boss_id", monsterNamed(content, boss["name"], 35, Ai::worldBoss)},
            {"displayReward", rewards(content, shown)}};
    }
}

void makeCampaign(Content& content)
{
    makeStory(content);
    makeHell(content);
    makePlaces(content, "chapters/heaven");
    makePlaces(content, "chapters/special");
    makePaths(content);
    makeWorldBosses(content);
}
