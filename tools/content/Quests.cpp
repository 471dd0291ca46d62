#include "Rewards.hpp"

#include <fmt/format.h>

#include <algorithm>
#include <map>
#include <stdexcept>

// What people ask for, and who stands where in the city.

// The kinds of tasks that the server counts, by the word that our sources have for them.
static const std::map<std::string, int> tasks = {{"win", 3},     {"talk", 4}, {"forge", 25},
                                                 {"feed", 2003}, {"draw", 5}, {"duel", 1001},
                                                 {"buy", 45}};

// Where the guide leads while a task is to be done.
static const std::map<std::string, int> guides = {{"win", 101},  {"talk", 108}, {"forge", 103},
                                                  {"feed", 109}, {"draw", 104}, {"duel", 111},
                                                  {"buy", 116}};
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

// Whom, what or where a task is about; 0 for any.
static int aim(Content& content, const std::string& task, const Json& what)
{
    if (!what.is_string() || what == "") return 0;
    if (task == "win") return stageNumber(content, what);
    if (task == "talk") return folkNumber(content, what);
    return reward(content, what).id;
}

static std::string spoken(const Json& lines)
{
    std::string text;
    for (const std::string line : lines) text += "(" + line + ")";
    return text;
}

static void makeQuest(Content& content, const Json& quest, int type, int id, int before)
{
    const auto task =
        std::ranges::find_if(tasks, [&](const auto& one) { return quest.contains(one.first); });
    if (task == tasks.end())
        throw std::runtime_error(
            fmt::format("quests.json: nothing to do for {}", quest["name"].dump()));
    const auto& [word, number] = *task;
    const Json& what = quest[word];
    const int target = aim(content, word, what);
    const int giver = folkNumber(content, quest["from"]);
    // Who was to be talked to also gives the reward.
    const int thanker = word == "talk" ? target : giver;
    const std::string npc = std::to_string(giver), other = std::to_string(thanker);
    Json& row = content.table("defineQuest")[std::to_string(id)];
    row = {{"quest_id", id},
           {"type", type},
           {"name", quest["name"]},
           {"remark", quest["about"]},
           {"instance_type", type == 1 ? 1 : 2},
           {"accept_lv", quest.value("level", 10)},
           {"accept_type", 1},
           {"accept_npc", npc},
           {"accept_dialog", spoken(quest.value("ask", Json::array({quest["about"]})))},
           {"reward_type", 1},
           {"reward_npc", other},
           {"reward_dialog", spoken(quest.value("thanks", Json::array({"辛苦了，这是说好的。"})))},
           {"cash", type == 1 ? 0 : 5 * quest["stars"].get<int>()},
           {"unlock_cash", quest.value("unlock", 0)},
           {"star", quest.value("stars", 0)},
           {"picture", quest.value("stars", 0)},
           {"reward_list", rewards(content, quest["rewards"])},
           {"quest_event", fmt::format("1={}|{}&2={}|{}&3={}|{}", toFolk, npc, guides.at(word),
                                       target, toFolk, other)}};
    row["complete_tasks"][std::to_string(number)] = {
        {"task_id", fmt::format("TASK_{}", number)},
        {"id", target},
        {"total", what.is_number() ? what.get<int>() : quest.value("times", 1)}};
    if (before) row["passed_quest_id"] = before;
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
                row["dialog"][std::to_string(line + 1)] = place["says"][line];
        }
    }
}

void makeQuests(Content& content)
{
    makeFolk(content);
    int type = 0;
    for (const char* const list : {"story", "daily", "period"}) {
        ++type;
        int id = 10000 * type, before = 0;
        for (const Json& quest : content.source("quests")[list]) {
            makeQuest(content, quest, type, ++id, before);
            if (type == 1) before = id;
        }
    }
}
