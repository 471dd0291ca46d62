/*
 * Fills the tables for chapters, their stages and the world bosses from the content sources. Story
 * chapters number their stages themselves and spread levels evenly between two bounds, while the
 * other chapters name an id and a level for each stage. Both kinds pass a StagePlan to stageRow
 * and store the result in defineSection. Order matters: elite chapters look up rows that an
 * earlier chapter has put there.
 */
#include "Rewards.hpp"
#include "Stages.hpp"

#include <fmt/format.h>

#include <cmath>
#include <map>
#include <stdexcept>

// The campaign's story, the pastimes of heaven, and the grounds on which players meet.

void addChapter(Content& content, int id, int type, const Json& chapter)
{
    const std::string picture = fmt::format("st{}_mapMid.png", id);
    content.table("defineChapter")[std::to_string(id)] = {{"chapter_id", id},
                                                          {"chapter_name", chapter["name"]},
                                                          {"type", type},
                                                          {"prev_id", chapter.value("prev", 0)},
                                                          {"next_id", chapter.value("next", 0)},
                                                          {"img", picture}};
}

int levelAt(const Json& levels, std::size_t step, std::size_t steps)
{
    // The first stage gets the lower level and the last the upper one. From 1 to 10 in five steps,
    // step 2 gives 5.5, rounded to 6. The max avoids dividing by zero when a chapter has a single
    // stage, which then gets the lower level.
    return static_cast<int>(std::lround(std::lerp(
        levels[0].get<double>(), levels[1].get<double>(),
        static_cast<double>(step) / static_cast<double>(std::max<std::size_t>(steps - 1, 1)))));
}

// Stages of the story take turns with the goddesses' toys, and those with runaways with what pets
// like.
static std::string keepsake(Content& content, const std::string& kind, std::size_t number)
{
    const Json& goods = content.source("items")[kind]["items"];
    // The number wraps around: with 12 goods, number 13 takes the second one. There must be at
    // least one.
    return nameOf(
        std::next(goods.begin(), static_cast<int>(number % goods.size())).value()["name"]);
}

// The main fight of the normal chapter that an elite stage is the harder version of.
static int twinOf(Content& content, int chapter, const std::string& name)
{
    // The twin is sought in the chapter numbered one lower, which must already be in the table.
    // drawType is compared as text, so "10" would count as less than "3".
    for (const auto& [id, row] : content.table("defineSection").items())
        if (row["chapter_id"] == chapter - 1 && row["section_name"] == name &&
            row["drawType"] >= "3")
            return row["section_id"];
    throw std::runtime_error(
        fmt::format("chapter {} has no main fight called {}", chapter - 1, name));
}

static void makeStory(Content& content)
{
    // Counts on through all chapters, so that a new chapter continues the row of keepsakes where
    // the last one stopped.
    std::map<std::string, std::size_t> kept;
    for (int id = 1; id <= 6; ++id) {
        const Json& chapter = content.source(fmt::format("chapters/{}", id));
        const int type = chapter["type"];
        addChapter(content, id, type, chapter);
        const Json& stages = chapter["stages"];
        for (std::size_t i = 0; i < stages.size(); ++i) {
            // A copy, since the loot is written into it and the source must stay as it is.
            Json stage = stages[i];
            const bool runaways = stage["kind"] == "bonus";
            const std::string kind = runaways ? "pet" : "toy", some = runaways ? " 4" : "";
            if (type == 1) stage["loot"] = {keepsake(content, kind, kept[kind]++) + some};
            StagePlan plan;
            // Type 1, chapter 3, fifth stage gives 10305. Two digits are left for the stage, so a
            // chapter can hold 99 before its ids run into the next one's.
            plan.id = type * 10000 + id * 100 + static_cast<int>(i) + 1;
            plan.chapter = id;
            plan.chapterType = type;
            // The level also feeds the crowd: in a normal chapter, level 10 and the fifth of ten
            // stages give 1 + 0.07 + 0.06 = 1.13.
            plan.level = levelAt(chapter["levels"], i, stages.size());
            // More come from level to level, and a few more towards the end of a chapter.
            plan.crowd = (type == 2 ? 1.1 : 1) + 0.007 * plan.level +
                         0.15 * static_cast<double>(i) / static_cast<double>(stages.size());
            plan.tries = chapter.value("tries", 0);
            plan.goddess = chapter.value("goddess", 0);
            Json row = stageRow(content, plan, stage);
            if (type == 2) row["twin_id"] = twinOf(content, id, stage["twin"]);
            content.table("defineSection")[std::to_string(plan.id)] = std::move(row);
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
            // Crowd and goddess aren't set here and keep the defaults of StagePlan.
            StagePlan plan{.id = std::stoi(id),
                           .chapter = chapter["id"],
                           .chapterType = type,
                           .level = stage["level"],
                           .tries = stage.value("tries", 0)};
            content.table("defineSection")[id] = stageRow(content, plan, stage);
        }
    }
}

static void makeWorldBosses(Content& content)
{
    const int ranking = content.source("ranks")["worldBoss"]["key"];
    // The reward shown is that of the row ending in "|1" for this ranking. If it is absent, at()
    // throws, so the rank rewards must be in their table before the campaign is made.
    const Json best = content.table("defineRankReward").at(fmt::format("{}|1", ranking));
    int number = 1;
    for (const Json& boss : content.source("roster")["worldBosses"]) {
        // Each boss is entered twice under the same name and level, differing only in how it
        // behaves.
        content.table("defineWorldBoss")[std::to_string(number++)] = {
            {"boss_id", monsterNamed(content, boss["name"], 35, Ai::worldBoss)},
            {"double_id", monsterNamed(content, boss["name"], 35, Ai::hunts)},
            {"displayReward", best.at("reward_list")}};
    }
}

void makeCampaign(Content& content)
{
    makeStory(content);
    makePlaces(content, "chapters/heaven");
    makePlaces(content, "chapters/special");
    makeWorldBosses(content);
    content.table("openingBattle") = content.source("opening");
}
