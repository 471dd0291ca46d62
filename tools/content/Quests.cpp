/*
 * Turns the quest sources into rows of defineQuest, and the places of townspeople into rows of
 * defineSceneNpc. The word for a quest's deed picks a Deed, errandOf works out an Errand from it,
 * and makeQuest writes that with level, talk and pay. Names become ids through tables that have to
 * be filled beforehand, such as defineSection, defineCity and the goods; a name that isn't found
 * throws. Story quests form a chain in which each reads the row of the one before, so their order
 * in the source matters.
 */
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
// while it is to be done, and its picture on the bounty board. Some are done on a page of the map
// of their own: the guide looks for the first place of its type.
struct Deed
{
    int task, guide;
    // The same number as Swords below, so a change to the order of Picture has to be followed
    // here.
    int picture = 5;
    // If set, the guide leads to the first row of this table that has the type below, whatever the
    // target is.
    const char* places = nullptr; // a table
    int type = 0;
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
// The map is sorted by word, and errandOf takes the first one that a quest contains: with both buy
// and win it would be buy. The 0 beside visit gives way to the quest's own number.
static const std::map<std::string, Deed> deeds = {
    {"win", {task::win, 101, Swords}},
    {"sweep", {task::sweep, 117, Flag}},
    {"shine", {task::shine, 101, Flag}},
    {"winElite", {task::winElite, 101, Flag, "defineSection", 2}},
    {"winHell", {task::winHell, 101, Flag, "defineCity", 3}},
    {"talk", {task::talk, 108}},
    {"visit", {task::visit, 0}},
    {"buy", {task::buy, 113, Tickets}},
    {"raiseStar", {task::raiseStar, 107}},
    {"learn", {task::learn, 121}},
    {"train", {task::train, 121}},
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

// Counts from 1 in the order of places.json, just as makeFolk numbers its rows, so both must walk
// the list in the same way. Only changan is searched: quests can't name people of other scenes.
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

static int firstOf(Content& content, const char* places, int type)
{
    for (const auto& [id, place] : content.table(places).items())
        if (place["type"] == type) return std::stoi(id);
    throw std::runtime_error(fmt::format("{}: nothing of the type {}", places, type));
}

// Whom, what or where a deed is about; 0 for any.
static int aim(Content& content, const std::string& word, const Json& what)
{
    // Has to come first: the number beside visit is where the guide leads, while the next line
    // takes any other number for a count and answers 0.
    if (word == "visit") return what;
    if (!what.is_string() || what == "") return 0;
    if (word == "talk") return folkNumber(content, what);
    if (word == "buy") return reward(content, what).id;
    return stageNumber(content, what);
}

// What a quest asks for.
struct Errand
{
    int task;
    int target;
    int total;
    int guide;
    int leadsTo; // by its guide
    int picture;
    int thanker; // whoever was to be talked to also gives the reward
};

static Errand errandOf(Content& content, const Json& quest)
{
    const auto found =
        std::ranges::find_if(deeds, [&](const auto& one) { return quest.contains(one.first); });
    if (found == deeds.end())
        throw std::runtime_error("quests.json: nothing to do for " + quest["name"].dump());
    const auto& [word, deed] = *found;
    const Json& what = quest[word];
    const int target = aim(content, word, what);
    // A number says how many times: 3 beside win gives target 0 and total 3. With a stage's name
    // instead, the total comes from times, or is 1 without it.
    const bool counted = what.is_number() && word != "visit";

    Errand errand{.task = deed.task,
                  .target = target,
                  .total = counted ? what.get<int>() : quest.value("times", 1),
                  .guide = deed.guide,
                  .leadsTo = deed.places ? firstOf(content, deed.places, deed.type) : target,
                  .picture = quest.value("picture", deed.picture),
                  .thanker = word == "talk" ? target : folkNumber(content, quest["from"])};
    if (word == "visit") errand.guide = target;
    if (word == "sweep" && target == 0) errand.guide = deeds.at("win").guide; // no stage to open
    return errand;
}

// Lines in brackets, back to back, each in the colour that plain text has.
static std::string spoken(const Json& lines)
{
    std::string text;
    for (const std::string line : lines) text += "(<white>" + line + "</>)";
    return text;
}

// A quest opens with its stage, or at its own level, and never before the quest that it follows.
static int levelOf(Content& content, const Json& quest, const Errand& errand, int before)
{
    int level = quest.value("level", 1);
    // The stage's requirement replaces the quest's own level. If it asks for 8 and the quest
    // before opens at 12, the result is 12, so levels never fall along the story.
    if (errand.task == task::win && errand.target > 0)
        level = content.table("defineSection")[std::to_string(errand.target)]["lvRequire"];
    return std::max(level, before);
}

// The story's quests pay for their level, too.
static Json payOf(Content& content, const Json& quest, int type, int level)
{
    Json texts = Json::array();
    // These texts have the form that reward takes apart and come ahead of the quest's own. The
    // level is the one that levelOf settled, so a quest held back by its predecessor pays for the
    // higher level.
    if (type == 1) {
        texts.push_back(fmt::format("金币 {}", 2 * balance::coinsPerFight(level)));
        texts.push_back(fmt::format("经验 {}", balance::round(growth::experience(level) * 0.3)));
    }
    texts.insert(texts.end(), quest["rewards"].begin(), quest["rewards"].end());
    return rewards(content, texts);
}

static void makeQuest(Content& content, const Json& quest, int type, int id, const Json* before)
{
    constexpr int boardOpens = 10; // the level from which people put up what they need every day
    // Without a predecessor, a story quest may open from level 1, but those of the other lists not
    // below 10, even if they give a smaller level.
    const int earliest = before ? (*before)["accept_lv"].get<int>() : type == 1 ? 1 : boardOpens;
    const Errand errand = errandOf(content, quest);
    const int level = levelOf(content, quest, errand, earliest);
    const int giver = folkNumber(content, quest["from"]);
    const int stars = quest.value("stars", 0);
    const Json ask = {quest["about"], "包在我身上。"}, thanks = {"辛苦了，这是说好的。"};

    Json& row = content.table("defineQuest")[std::to_string(id)];
    // quest_event holds three steps, each a guide and where it leads: to the giver, to the deed,
    // to the thanker. Winning any stage for person 4 gives 1=108|4&2=101|0&3=108|4. Cash goes by
    // level in the story, 34 at level 12, and otherwise by stars, 30 for three and nothing without
    // them.
    row = {{"quest_id", id},
           {"type", type},
           {"name", quest["name"]},
           {"remark", quest["about"]},
           {"instance_type", type == 1 ? 1 : 2},
           {"accept_lv", level},
           {"accept_type", 1},
           {"accept_npc", std::to_string(giver)},
           {"accept_dialog", spoken(quest.value("ask", ask))},
           {"reward_type", 1},
           {"reward_npc", std::to_string(errand.thanker)},
           {"reward_dialog", spoken(quest.value("thanks", thanks))},
           {"cash", type == 1 ? 10 + 2 * level : 10 * stars},
           {"unlock_cash", quest.value("unlock", 0)},
           {"star", stars},
           {"picture", errand.picture},
           {"reward_list", payOf(content, quest, type, level)},
           {"quest_event", fmt::format("1={0}|{1}&2={2}|{3}&3={0}|{4}", toFolk, giver, errand.guide,
                                       errand.leadsTo, errand.thanker)}};
    row["complete_tasks"][std::to_string(errand.task)] = {
        {"task_id", fmt::format("TASK_{}", errand.task)},
        {"id", errand.target},
        {"total", errand.total}};
    if (before) row["passed_quest_id"] = (*before)["quest_id"];
    if (quest.contains("dates"))
        row.update({{"start_time", dateOf(quest["dates"][0])}, {"end_time", dateOf(quest["dates"][1])}});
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
            // Keys are numbered from 1; with an empty says the row gets no dialog at all.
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
        // Ids start at 10001, 20001 and 30001 and follow the order of the list, so a quest put in
        // the middle shifts the ids of those after it.
        int id = 10000 * ++type;
        for (const Json& quest : content.source("quests")[list]) {
            const bool follows = type == 1 && id > 10000;
            // Here id is still that of the previous quest, since it is raised only in the call
            // below. The row is copied, so before stays as it is while makeQuest adds to the same
            // table.
            const Json before = follows ? content.table("defineQuest")[std::to_string(id)] : Json();
            makeQuest(content, quest, type, ++id, follows ? &before : nullptr);
        }
    }
}
