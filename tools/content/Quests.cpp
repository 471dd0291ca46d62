#include "Balance.hpp"
#include "Growth.hpp"
#include "Rewards.hpp"
#include "rules/Tasks.hpp"

#include <fmt/format.h>

#include <algorithm>
#include <map>
#include <stdexcept>

// What people ask for, and who stands where in the city.

// A word of our sources for something to do: the task that the server counts, where the guide leads
// while it is to be done, and its picture on the bounty board.
struct Deed
{
    int task, guide;
    int picture = 5;
};
enum Picture
{
    Dragon = 1,
    Arena,
    Flag,
    Anvil,
    Swords,
    Tickets
};
static const std::map<std::string, Deed> deeds = {
    {"win", {task::win, 101, Swords}},
    {"sweep", {task::sweep, 117, Swords}},
    {"shine", {task::shine, 101, Flag}},
    {"winElite", {task::winElite, 101, Flag}},
    {"winHell", {task::winHell, 101, Flag}},
    {"talk", {task::talk, 108}},
    {"visit", {task::visit, 0}},
    {"buy", {task::buy, 113}},
    {"raiseStar", {task::raiseStar, 107}},
    {"learn", {task::learn, 121}},
    {"train", {task::train, 106}},
    {"wear", {task::wear, 103, Anvil}},
    {"forge", {task::forge, 103, Anvil}},
    {"draw", {task::draw, 104, Tickets}},
    {"lineUp", {task::lineUp, 105}},
    {"duel", {task::duel, 111, Arena}},
    {"faceWorldBoss", {task::faceWorldBoss, 110, Dragon}},
    {"callPet", {task::callPet, 123}},
    {"feed", {task::feed, 125}},
    {"callGoddess", {task::callGoddess, 127}}};
constexpr int toFolk = 108;

static int folkNumber(Content& content, const std::string& name)
{
    int number = 0;
    for (const auto& [folk, place] : content.source("places")["changan"].items()) {
        ++number;
        if (folk == name) return number;
    }
    throw std::runtime_error(fmt::format("quests.json: nobody in the city is called {}", name));
}

static int stageNumber(Content& content, const std::string& name)
{
    for (const auto& [id, stage] : content.table("defineSection").items())
        if (stage["section_name"] == name) return std::stoi(id);
    throw std::runtime_error(fmt::format("quests.json: there is no stage {}", name));
}

// Whom, what or where a deed is about; 0 for any.
static int aim(Content& content, const std::string& word, const Json& what)
{
    if (word == "visit") return what;
    if (!what.is_string() || what == "") return 0;
    if (word == "talk") return folkNumber(content, what);
    if (word == "buy") return reward(content, what).id;
    return stageNumber(content, what);
}

// Lines in brackets, back to back, each in the colour that plain text has.
static std::string spoken(const Json& lines)
{
    std::string text;
    for (const std::string line : lines) text += "(<white>" + line + "</>)";
    return text;
}

// A quest opens with its stage, never before the quest that it follows.
static int levelOf(Content& content, const Json& quest, const std::string& word, int target,
                   int before)
{
    int level = quest.value("level", 1);
    if (word == "win" && target > 0)
        level = content.table("defineSection")[std::to_string(target)]["lvRequire"];
    return std::max(level, before);
}

// The story's quests pay for their level, too.
static Json payOf(Content& content, const Json& quest, int type, int level)
{
    Json texts = Json::array();
    if (type == 1) {
        texts.push_back(fmt::format("金币 {}", 2 * balance::coinsPerFight(level)));
        texts.push_back(fmt::format("经验 {}", balance::round(growth::experience(level) * 0.3)));
    }
    texts.insert(texts.end(), quest["rewards"].begin(), quest["rewards"].end());
    return rewards(content, texts);
}

static void makeQuest(Content& content, const Json& quest, int type, int id, const Json* before)
{
    const auto found =
        std::ranges::find_if(deeds, [&](const auto& one) { return quest.contains(one.first); });
    if (found == deeds.end())
        throw std::runtime_error("quests.json: nothing to do for " + quest["name"].dump());
    const auto& [word, deed] = *found;
    const Json& what = quest[word];
    const int target = aim(content, word, what);
    const int level = levelOf(content, quest, word, target,
                              before      ? (*before)["accept_lv"].get<int>()
                              : type == 1 ? 1
                                          : 10);
    const int giver = folkNumber(content, quest["from"]);
    // Who was to be talked to also gives the reward.
    const int thanker = word == "talk" ? target : giver;
    // A sweep of no stage in particular has no page of its own.
    const int guide = word == "visit" ? target : word == "sweep" && !target ? 101 : deed.guide;
    const std::string about = quest["about"];
    const int stars = quest.value("stars", 0);
    Json& row = content.table("defineQuest")[std::to_string(id)];
    row = {{"quest_id", id},
           {"type", type},
           {"name", quest["name"]},
           {"remark", about},
           {"instance_type", type == 1 ? 1 : 2},
           {"accept_lv", level},
           {"accept_type", 1},
           {"accept_npc", std::to_string(giver)},
           {"accept_dialog", spoken(quest.value("ask", Json::array({about, "包在我身上。"})))},
           {"reward_type", 1},
           {"reward_npc", std::to_string(thanker)},
           {"reward_dialog", spoken(quest.value("thanks", Json::array({"辛苦了，这是说好的。"})))},
           {"cash", type == 1 ? 10 + 2 * level : 10 * stars},
           {"unlock_cash", quest.value("unlock", 0)},
           {"star", stars},
           {"picture", deed.picture},
           {"reward_list", payOf(content, quest, type, level)},
           {"quest_event",
            fmt::format("1={}|{}&2={}|{}&3={}|{}", toFolk, giver, guide, target, toFolk, thanker)}};
    row["complete_tasks"][std::to_string(deed.task)] = {
        {"task_id", fmt::format("TASK_{}", deed.task)},
        {"id", target},
        {"total", word != "visit" && what.is_number() ? what.get<int>() : quest.value("times", 1)}};
    if (before) row["passed_quest_id"] = (*before)["quest_id"];
    if (quest.contains("dates"))
        row.update({{"start_time", quest["dates"][0]}, {"end_time", quest["dates"][1]}});
}

static void makeFolk(Content& content)
{
    for (const auto& [scene, folk] : content.source("places").items()) {
        int number = 0;
        for (const auto& [name, place] : folk.items()) {
            const Json* person = nullptr;
            for (const Json& one : content.source("roster")["folk"])
                if (one["name"] == name) person = &one;
            if (!person)
                throw std::runtime_error(fmt::format("places.json: nobody is called {}", name));
            Json& row = content.table("defineSceneNpc")[scene][std::to_string(++number)];
            row = {{"name", name},
                   {"model", fmt::format("hero_{:03}", (*person)["model"].get<int>())},
                   {"pos", {{"x", place["at"][0]}, {"y", place["at"][1]}}},
                   {"scale", place.value("scale", 1.0)}};
            for (std::size_t line = 0; line < place["says"].size(); ++line)
                row["dialog"][std::to_string(line + 1)] =
                    fmt::format("<white>{}</>", place["says"][line].get<std::string>());
        }
    }
}

void makeQuests(Content& content)
{
    makeFolk(content);
    int type = 0;
    for (const char* const list : {"story", "daily", "period"}) {
        int id = 10000 * ++type;
        for (const Json& quest : content.source("quests")[list]) {
            const bool follows = type == 1 && id > 10000;
            const Json before = follows ? content.table("defineQuest")[std::to_string(id)] : Json();
            makeQuest(content, quest, type, ++id, follows ? &before : nullptr);
        }
    }
}
