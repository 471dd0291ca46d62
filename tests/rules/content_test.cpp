/*
 * Holds the shipped JSON tables against each other and against ids, counts and shapes written out
 * here. The tests fetch rows through a shared cache that parses a table on first use, so they
 * depend on no order among themselves. Values go through one helper that makes numbers and strings
 * comparable, and rewards through another that looks up their ids. Stage tests go further and turn
 * rows into waves, sections and stage plans, which are then checked against the tiles of the
 * battlefield maps. Expectations carry on after a failure and mostly print the row's id, so one
 * run can list many bad rows.
 */
#include "engine/Files.hpp"
#include "rules/definitions/Columns.hpp"
#include "rules/definitions/Section.hpp"
#include "rules/definitions/StagePlan.hpp"

#include <fmt/format.h>
#include <gmock/gmock.h>
#include <nlohmann/json.hpp>

#include <filesystem>
#include <fstream>
#include <map>
#include <set>
#include <sstream>

using namespace testing;
using Json = nlohmann::json;

// A definition table as it ships.
static const Json& table(const std::string& name)
{
    // Lives as long as the process, so all tests share what was parsed. A std::map doesn't move
    // its entries, so a row taken from one table stays valid while another table is being loaded.
    static std::map<std::string, Json> read;
    Json& rows = read[name];
    // A new entry starts as null, which means not read yet. If the file can't be parsed, the
    // exception leaves the null in place and the next caller tries again.
    if (rows.is_null())
        rows = Json::parse(std::ifstream(engine::builtResources() / (name + ".json")));
    return rows;
}

static std::string text(const Json& value)
{
    // Some columns hold 4, others "4"; both come out as a bare 4 that can be compared or used as a
    // key. dump() alone would keep the quotes of a string.
    return value.is_string() ? value.get<std::string>() : value.dump();
}

// Whether a reward line names something that exists.
static bool resolves(const Json& kind, const Json& id)
{
    // Type 4 is looked up among items and 5 among equipment. Any other type passes only with id 0,
    // so type 2 with id 0 is fine and type 2 with id 7 is not.
    if (text(kind) == "4") return table("defineItem").contains(text(id));
    if (text(kind) == "5") return table("defineEquip").contains(text(id));
    return text(id) == "0";
}

TEST(Content, WhatTheCodeNamesByIdIsThere)
{
    for (const int id : {10001,  10002,  10003,  20001,  20002,  30001,  40001, 40002, 40003,
                         40004,  40005,  50001,  60001,  60002,  60003,  70002, 70017, 70018,
                         130001, 130005, 140001, 140003, 150001, 100001, 100033})
        EXPECT_TRUE(table("defineItem").contains(std::to_string(id))) << id;
    for (const char* id : {"32", "33", "36", "37"}) { // what the hero of the opening battle wears
        EXPECT_TRUE(table("defineEquip").contains(id)) << id;
        // The key of a store row is the id of what it sells, so a missing key is enough to show
        // that the piece isn't for sale.
        EXPECT_FALSE(table("defineStore").contains(id)) << id << " is a prop";
    }
    for (const int id : {12996, 12997, 12998, 12999, 20001})
        EXPECT_TRUE(table("defineCard").contains(std::to_string(id))) << id;
    // Skill rows are keyed by name, comma and level: this asks for "skill_zs_2,1" to
    // "skill_zs_7,1", the first level only.
    for (int skill = 2; skill <= 7; ++skill)
        EXPECT_TRUE(table("defineSkill").contains("skill_zs_" + std::to_string(skill) + ",1"));
}

TEST(Content, GoodsGiveAndMakeThingsThatExist)
{
    for (const auto& [id, item] : table("defineItem").items()) {
        for (const auto& use : item["use_setting"])
            EXPECT_TRUE(resolves(use["effect_type"], use["effect_id"])) << id << ": " << use;
        // The bag offers to use only what it can't sell: food, boxes and gifts.
        if (item["type"] == "4" || item["type"] == "6" || item["type"] == "7") {
            // JSON comparison minds the kind of value: can_sell must be the number 0 here, while
            // the types above are matched as strings.
            EXPECT_EQ(item["can_sell"], 0) << id;
        }
        if (item["type"] != "8") continue;
        // An item of type 8 is composed into something else, and what comes out must be an item of
        // type 9.
        const std::string made = text(item["compose_setting"]["product_id"]);
        EXPECT_EQ(text(table("defineItem")[made]["type"]), "9") << id;
    }
}

// Adds the ids of all items in a list of rewards.
static void gather(std::set<std::string>& ids, const Json& rewards)
{
    // Other types are left out because the set is later compared with item ids alone; an equipment
    // id with the same number could otherwise stand in for an item nobody can get.
    for (const auto& reward : rewards)
        if (text(reward["type"]) == "4") ids.insert(text(reward["id"]));
}

TEST(Content, EveryItemCanBeComeBy)
{
    // The first is in every new player's bag with the second inside, the others are out of print.
    std::set<std::string> found = {"70018", "70002", "40005", "80001", "80002", "80003"};
    for (const char* name :
         {"defineActivity", "defineRankReward", "defineScoreReward", "honourGoods", "defineQuest"})
        for (const auto& [id, row] : table(name).items()) gather(found, row["reward_list"]);
    // Stages list their loot in a column of their own, so they can't join the loop over
    // reward_list above.
    for (const auto& [id, stage] : table("defineSection").items())
        gather(found, stage["displayReward"]);
    for (const auto& [id, goods] : table("defineStore").items()) found.insert(id);
    // Only this direction counts: each item must have been found, while the set may hold ids that
    // are no items, such as equipment from the store.
    for (const auto& [id, item] : table("defineItem").items()) EXPECT_THAT(found, Contains(id));
}

TEST(Content, StrongerEquipmentIsWorthMoreAndCostsMore)
{
    for (const auto& [id, piece] : table("defineEquip").items()) {
        // Declares a pointer and a reference at once. The pointer goes into the cached table, so
        // the row of the level before is still there in the next round.
        const Json *last = nullptr, &rows = table("defineEquipStrengthen");
        // Quality 1 allows 20 levels and quality 2 allows 40; from quality 3 on, the product of 60
        // or more is cut to 50.
        const int highest = std::min(20 * piece["quality"].get<int>(), 50);
        // The table must end exactly at the cap: a piece of quality 2 has a row for level 40 and
        // none for 41.
        EXPECT_FALSE(rows.contains(fmt::format("{}|{}", id, highest + 1)));
        for (int level = 0; level <= highest; ++level) {
            // at() throws on a missing key, so a gap between level 0 and the highest ends the
            // test.
            const Json& row = rows.at(id + "|" + std::to_string(level));
            if (last) {
                // A level may keep a value of the level before but not lower it; the same goes for
                // the cost below. Level 0 has nothing to be compared with.
                for (const auto& [name, value] : row["attributes"].items())
                    EXPECT_GE(value, (*last)["attributes"][name]) << id << " at " << level;
                EXPECT_GE(row["coin_cost"], (*last)["coin_cost"]) << id << " at " << level;
            }
            last = &row;
        }
    }
}

TEST(Content, EveryPictureOfALookExists)
{
    // The pictures come from an installed node package below the source folder, so this test needs
    // the packages to be in place.
    const std::filesystem::path pictures =
        engine::sourceFolder() / "node_modules/@lobehub/fluent-emoji-3d/assets";
    for (const auto& [kind, looks] : table("looks").items())
        for (const auto& [name, look] : looks.items())
            for (const char* part : {"body", "weapon", "shot", "badge"}) {
                // A look needn't have all four parts; only those it names are checked.
                if (!look.contains(part)) continue;
                const std::string picture = text(look[part]); // colours may follow
                // The file name ends at the first space: "fox red" asks for fox.webp. Without a
                // space find() gives npos, and substr() then takes the whole text.
                EXPECT_TRUE(exists(pictures / (picture.substr(0, picture.find(' ')) + ".webp")))
                    << kind << " " << name;
            }
}

static std::string roleId(int star, int type)
{
    // Star 3 and type 1005 give "31005". Types stay below 10000, so the remainder by 10000 gives
    // the type back, which the hero test uses.
    return std::to_string(star * 10000 + type);
}

// The ids in a list column; an empty text stands for none.
static Json idsOf(const Json& column)
{
    return column.is_array() ? column : Json::array();
}

TEST(Content, EverySkillOfARoleExistsAtAllLevels)
{
    // Gathering into a set first means that a skill shared by several roles is checked once, not
    // once per role.
    std::set<std::string> skills;
    for (const auto& [id, role] : table("defineCard").items()) {
        if (const std::string attack = role["normal_attack"]; !attack.empty())
            skills.insert(attack);
        for (const char* list : {"active_skills", "auto_skills", "passive_skills"})
            for (const auto& skill : idsOf(role[list])) skills.insert(skill);
    }
    for (const auto& [id, pet] : table("definePet").items()) {
        // Pets don't go through idsOf(): an empty text would be gathered like a skill and fail
        // below, because no row is keyed ",1".
        skills.insert(pet["active_skill"]);
        for (const auto& skill : pet["passive_skills"]) skills.insert(skill);
    }
    // Guards the loop below, which would pass without checking anything if the set were empty.
    EXPECT_GE(skills.size(), 90u);
    for (const auto& skill : skills)
        for (int level = 1; level <= 10; ++level)
            EXPECT_TRUE(table("defineSkill").contains(skill + "," + std::to_string(level)))
                << skill << " at " << level;
}

TEST(Content, SkillsHaveEffectsThatExistAndSayWhatTheyDo)
{
    for (const auto& [id, skill] : table("defineSkill").items()) {
        for (const auto& effect : skill["effects"])
            EXPECT_TRUE(table("defineEffect").contains(text(effect["effect_id"]))) << id;
        EXPECT_EQ(text(skill["description"]).find('{'), std::string::npos) << id;
    }
}

TEST(Content, HeroesComeInSixStarsEachStrongerThanTheLast)
{
    // Types below 1000 must have lead type 1, the 33 types from 1001 on lead type 2. With six
    // stars each, that makes 216 rows that must exist.
    std::vector<int> heroes = {1, 4, 5};
    for (int type = 1001; type <= 1033; ++type) heroes.push_back(type);
    for (const int type : heroes)
        for (int star = 1; star <= 6; ++star) {
            const Json& role = table("defineCard").at(roleId(star, type));
            EXPECT_EQ(role["lead_type"], type < 1000 ? 1 : 2);
            if (type > 1000) {
                // Follows a circle: the role decomposes into an item, and that item must compose a
                // role of the same type, whatever its star. A product of 31005 fits type 1005.
                const std::string soul = text(role["decompose_setting"]["item_id"]);
                const Json& made = table("defineItem")[soul]["compose_setting"]["product_id"];
                EXPECT_EQ(made.get<int>() % 10000, type) << soul;
            }
            if (star == 1) continue;
            // Unlike the levels of equipment, equal values fail here: each star needs more base_hp
            // than the star below it.
            EXPECT_GT(role["base_hp"], table("defineCard")[roleId(star - 1, type)]["base_hp"]);
        }
}

// A dialogue finds its speaker by the model, so two names on one model would mix them up.
TEST(Content, EveryModelBelongsToOneName)
{
    std::map<std::string, std::string> names;
    for (const auto& [id, role] : table("defineCard").items()) {
        const std::string model = text(role["model_icon"]), name = role["card_name"];
        if (role["card_type"] > 2990 && role["card_type"] < 3000) continue; // headquarters
        // emplace() doesn't replace an entry but returns the one that is there. The first row with
        // a model thus settles its name, and later rows are compared with that.
        EXPECT_EQ(names.emplace(model, name).first->second, name) << id;
    }
}

TEST(Content, WhatGrowsHasARowForEveryStep)
{
    // Collected from the columns, since what matters is that a pair of lead type and level exists,
    // not the key its row has.
    std::set<std::pair<int, int>> levels;
    for (const auto& [id, row] : table("defineUpgrade").items())
        levels.emplace(row["lead_type"], row["level"]);
    for (const int lead : {1, 2})
        for (int level = 1; level <= 100; ++level) EXPECT_THAT(levels, Contains(Pair(lead, level)));
    for (int star = 1; star <= 6; ++star) {
        EXPECT_TRUE(table("defineStarUpgrade").contains(std::to_string(star)));
        // The star goes in front, as with roles: star 2 of pet 9003 is "29003".
        for (int pet = 9001; pet <= 9009; ++pet)
            EXPECT_TRUE(table("definePet").contains(std::to_string(star) + std::to_string(pet)));
    }
    for (int star = 1; star <= 5; ++star)
        for (int level = 0; level <= 5; ++level)
            EXPECT_TRUE(table("defineRuneUpgrade")
                            .contains(std::to_string(star) + "|" + std::to_string(level)));
}

TEST(Content, GoddessesAskForToysThatExist)
{
    for (int goddess = 1; goddess <= 9; ++goddess)
        for (int level = 1; level <= 15; ++level) {
            // Here the level comes first: level 12 of goddess 3 is "123". The goddess is a single
            // digit, so no two pairs share a key.
            const std::string key = std::to_string(level) + std::to_string(goddess);
            std::istringstream toys(table("defineGoddess").at(key)["material"].get<std::string>());
            // From "130001|3&130002|1" this takes 130001 and 130002 and drops the amounts. An
            // empty text has no toys and passes.
            for (std::string toy; std::getline(toys, toy, '&');)
                EXPECT_EQ(text(table("defineItem")[toy.substr(0, toy.find('|'))]["type"]), "16")
                    << toy;
        }
}

// "a|b&c|d" as lists of parts.
static std::vector<std::vector<std::string>> parts(const std::string& text)
{
    std::vector<std::vector<std::string>> rows;
    std::istringstream lines(text);
    // Empty parts in the middle count, a last empty one doesn't: "a||b" has three parts, "a|b|"
    // has two. An empty text gives no rows at all.
    for (std::string line; std::getline(lines, line, '&');) {
        std::istringstream fields(line);
        rows.emplace_back();
        for (std::string field; std::getline(fields, field, '|');) rows.back().push_back(field);
    }
    return rows;
}

static define::Waves wavesOf(const std::string& section)
{
    return define::Waves::parse(text(table("defineSection").at(section)["enemySetting"]));
}

TEST(Content, TheCampaignHasTheShapeThatTheCodeCountsOn)
{
    std::map<std::string, int> stages, firsts;
    for (const auto& [id, chapter] : table("defineChapter").items()) {
        // Counts the chapters without a predecessor by type, so that two separate beginnings
        // within one type show up below.
        if (chapter["prev_id"] == 0) ++firsts[text(chapter["type"])];
        const std::string next = text(chapter["next_id"]);
        if (next == "0") continue;
        // Links must agree both ways: if chapter 1 names 3 as the next, chapter 3 must name 1 as
        // the one before. A next_id of 0 ends the chain.
        EXPECT_EQ(text(table("defineChapter").at(next)["prev_id"]), id);
    }
    for (const auto& [type, count] : firsts) EXPECT_EQ(count, 1) << "chapters of type " << type;
    for (const auto& [id, stage] : table("defineSection").items()) {
        const Json& chapter = table("defineChapter").at(text(stage["chapter_id"]));
        EXPECT_EQ(chapter["type"], stage["type"]) << id;
        ++stages[text(stage["chapter_id"])];
    }
    // Exact counts, so adding or removing a stage in one of these chapters means changing its
    // number here too.
    EXPECT_EQ(stages["1"], 19);
    EXPECT_EQ(stages["3"], 22);
    EXPECT_EQ(stages["2"], 7);

    // Each kind is winType and drawType written together: "23" stands for winType 2 and drawType
    // 3.
    const std::map<std::string, std::string> kinds = {
        {"10101", "23"}, {"10103", "22"}, {"10107", "23"}, {"10109", "22"}, {"10110", "13"},
        {"10116", "22"}, {"10119", "24"}, {"10321", "22"}, {"40801", "01"}, {"60101", "03"}};
    for (const auto& [id, kind] : kinds) {
        const Json& stage = table("defineSection").at(id);
        EXPECT_EQ(text(stage["winType"]) + text(stage["drawType"]), kind) << id;
    }
    for (const char* id : {"30101", "30106"})
        EXPECT_EQ(table("defineCity").at(id)["chapter_id"], 7);
    // Lower bounds only, so these stages may get more waves but not fall below the number.
    EXPECT_GE(wavesOf("50901").size(), 50u);
    EXPECT_GE(wavesOf("99999").size(), 14u);
    EXPECT_GE(wavesOf("60106").size(), 200u);
}

// Monsters get their rows from the stages that ask for them.
TEST(Content, EverybodyOfTheRosterIsMetSomewhere)
{
    std::set<std::string> met;
    // Padded to three digits to match the keys of the looks: model 7 becomes "007".
    for (const auto& [id, role] : table("defineCard").items())
        met.insert(fmt::format("{:03}", role["model_icon"].get<int>()));
    for (const auto& [id, pet] : table("definePet").items()) met.insert(text(pet["model_icon"]));
    for (const auto& [model, look] : table("looks")["hero"].items())
        EXPECT_THAT(met, Contains(model));
}

// Waves are triggered by the fight's start or by the wave before, so the first must start by
// itself; and whoever comes or speaks must exist.
TEST(Content, EveryStageCanBeFoughtAndWon)
{
    // The names by which a dialogue may call its speaker. These aren't padded: model 7 is
    // "hero_7".
    std::set<std::string> models;
    for (const auto& [id, role] : table("defineCard").items())
        models.insert("hero_" + text(role["model_icon"]));
    for (const auto& [id, stage] : table("defineSection").items()) {
        const define::Waves waves = wavesOf(id);
        EXPECT_TRUE(waves.empty() || waves[0].type == define::Wave::Type::Immediately) << id;
        bool boss = false;
        for (const define::Wave& wave : waves) {
            const std::string monster = std::to_string(wave.monster_id);
            // Must be an ASSERT, since the next line reads this very row and may not run without
            // it.
            ASSERT_TRUE(table("defineCard").contains(monster)) << id << ": " << monster;
            boss |= table("defineCard")[monster]["extra_monster"]["mst_type"] == 6;
        }
        // A stage with drawType 4 needs at least one monster whose mst_type is 6 among its waves;
        // 50901 is the one exception.
        EXPECT_TRUE(boss || text(stage["drawType"]) != "4" || id == "50901") << id;
        for (const auto& line : parts(stage["dialog"])) {
            // The third part is the speaker, so the number of parts has to be certain before
            // line[2] is read.
            ASSERT_EQ(line.size(), 4u) << id;
            EXPECT_TRUE(line[2] == "main" || models.contains(line[2])) << id;
        }
        for (const auto& loot : stage["displayReward"])
            EXPECT_TRUE(resolves(loot["type"], loot["id"])) << id << ": " << loot;
    }
}

// The tiles of a battlefield from its map, top row first; 1 is where nobody can stand.
static const std::vector<std::vector<int>>& tiles(const std::string& field)
{
    static std::map<std::string, std::vector<std::vector<int>>> read;
    auto& rows = read[field];
    // Empty means not read yet. A map that can't be opened also stays empty, and isFree() then
    // answers false for any area on it.
    if (!rows.empty()) return rows;
    std::ifstream map(engine::builtResources() / "scene/quest" / (field + ".tmx"));
    std::string line;
    while (std::getline(map, line) && line.find("<data") == line.npos) {
    }
    // Each line up to the closing tag becomes a row. A comma at its end adds no cell: "1,0,1,"
    // gives three.
    while (std::getline(map, line) && line.find("</data") == line.npos) {
        std::istringstream cells(line);
        rows.emplace_back();
        for (std::string cell; std::getline(cells, cell, ',');)
            rows.back().push_back(std::stoi(cell));
    }
    return rows;
}

// Whether the middle of an area lies on free ground.
static bool isFree(const std::string& field, const define::Area& area)
{
    constexpr int tile = 48;
    const auto& rows = tiles(field);
    // With x 300 and width 96 the middle is at 348, and 348 / 48 = 7.25 falls into column 7.
    const std::size_t column = static_cast<std::size_t>((area.x + area.width / 2) / tile);
    // Areas count y from the bottom, the map lists its top row first. With ten rows, y 400 and
    // height 96 the middle is at 448, nine tiles up, which is row 10 - 1 - 9 = 0.
    const std::size_t row =
        rows.size() - 1 - static_cast<std::size_t>((area.y + area.height / 2) / tile);
    // A middle above the map makes the unsigned subtraction wrap to a huge number, so this one
    // comparison catches it before rows is indexed.
    return row < rows.size() && column < rows[row].size() && rows[row][column] != 1;
}

TEST(Content, WhoeverFightsStandsOnFreeGround)
{
    for (const auto& [id, stage] : table("defineSection").items()) {
        const std::string field = stage["tmx_id"];
        define::Section section;
        define::read(stage, section);
        const auto plan = define::StagePlan::read(section);
        EXPECT_TRUE(isFree(field, plan.heroBirth)) << id;
        EXPECT_TRUE(isFree(field, plan.hero.location)) << id;
        EXPECT_TRUE(isFree(field, plan.enemy.location)) << id;
        // A wave without a location has no ground of its own to check.
        for (const define::Wave& wave : plan.waves)
            EXPECT_TRUE(!wave.location || isFree(field, *wave.location))
                << id << ": " << wave.text();
    }
}

TEST(Content, QuestsLeadOnFromOneToTheNext)
{
    // Rows come in the order of their keys as text, which is the order of the numbers as long as
    // all ids have equally many digits.
    int level = 1, before = 0;
    for (const auto& [id, quest] : table("defineQuest").items()) {
        for (const char* npc : {"accept_npc", "reward_npc"})
            EXPECT_TRUE(table("defineSceneNpc")["changan"].contains(text(quest[npc]))) << id;
        EXPECT_LE(quest["reward_list"].size(), 5u) << id << " has more rewards than its page";
        for (const auto& reward : quest["reward_list"])
            EXPECT_TRUE(resolves(reward["type"], reward["id"])) << id << ": " << reward;
        // The key tells the kind of task. Only kind "3" points at a stage, and there an id of 0
        // passes without a lookup.
        for (const auto& [number, task] : quest["complete_tasks"].items())
            EXPECT_TRUE(number != "3" || task["id"] == 0 ||
                        table("defineSection").contains(text(task["id"])))
                << id;
        if (quest["type"] != 1) continue;
        EXPECT_GE(quest["accept_lv"], level) << id;
        // A missing passed_quest_id counts as 0, which fits only the first quest of type 1; each
        // later one must name the quest just before it.
        EXPECT_EQ(quest.value("passed_quest_id", 0), before) << id;
        level = quest["accept_lv"];
        before = quest["quest_id"];
    }
    // Keeps the test from passing on a chain that is empty or breaks off early.
    EXPECT_GT(before, 10008);
}

TEST(Content, TheShopSellsAndEventsGiveWhatExists)
{
    for (const auto& [id, goods] : table("defineStore").items())
        EXPECT_TRUE(table("defineItem").contains(id) || table("defineEquip").contains(id)) << id;
    for (int level = 0; level <= 11; ++level)
        EXPECT_TRUE(table("defineVip").contains(std::to_string(level)));
    for (const char* name :
         {"defineActivity", "defineRankReward", "defineScoreReward", "honourGoods"})
        for (const auto& [id, row] : table(name).items())
            for (const auto& reward : row["reward_list"])
                EXPECT_TRUE(resolves(reward["type"], reward["id"])) << name << " " << id;
    for (const auto& [id, prize] : table("defineLottery").items()) {
        const int type = prize["type"];
        // The type of a prize decides where its id is looked up: 1002 among cards, 1001 among
        // equipment, anything else among items.
        const char* home = type == 1002   ? "defineCard"
                           : type == 1001 ? "defineEquip"
                                          : "defineItem";
        EXPECT_TRUE(table(home).contains(text(prize["reward_id"]))) << id;
    }
    // 1008 and 1009 are the two numbers in this range that may be absent.
    for (int id = 1001; id <= 1022; ++id)
        EXPECT_TRUE(id == 1008 || id == 1009 ||
                    table("defineBroadCast").contains(std::to_string(id)));
}

// Hell's cities cost stars, and no more than the chapters above them have.
TEST(Content, EveryCityOfHellCanBePaidFor)
{
    // Both are keyed by depth: chapters 1 and 2 give (1 - 1) / 2 = (2 - 1) / 2 = 0, chapters 3 and
    // 4 give 1, and city chapter 7 is depth 0, 8 is depth 1.
    std::map<int, int> won, asked;
    for (const auto& [id, stage] : table("defineSection").items())
        if (stage["type"] <= 2 && stage["drawType"] >= "3")
            won[(stage["chapter_id"].get<int>() - 1) / 2] += 3;
    for (const auto& [id, city] : table("defineCity").items())
        asked[city["chapter_id"].get<int>() - 7] += city["unlockStar"].get<int>();
    // Compares the sum over all cities of a depth with three stars for each counted stage. A depth
    // without such stages has won 0, so any price there fails.
    for (const auto& [depth, stars] : asked) EXPECT_LE(stars, won[depth]);
}

// Whoever plays every stage of the story once and does what people ask must not be kept waiting for
// long before the next one opens.
TEST(Content, TheStoryNeverStandsStill)
{
    std::map<int, int> needed; // experience by level
    for (const auto& [id, row] : table("defineUpgrade").items())
        if (row["lead_type"] == 1) needed[row["level"]] = row["exp"];
    std::map<int, int> thanked; // experience for a stage's quest
    for (const auto& [id, quest] : table("defineQuest").items())
        for (const auto& reward : quest["reward_list"])
            if (reward["type"] == 2 && quest["complete_tasks"].contains("3"))
                thanked[quest["complete_tasks"]["3"]["id"]] = reward["num"];

    int level = 1, experience = 0;
    // What is left over carries on, and one gain can lift several levels. If level 1 needs 100,
    // then 90 plus 30 gives level 2 with 20 left. Past the last level of the table, at() throws.
    const auto gain = [&](int amount) {
        for (experience += amount; experience >= needed.at(level); ++level)
            experience -= needed.at(level);
    };
    for (const int chapter : {1, 3, 5})
        for (int number = 1;; ++number) {
            // Stage ids follow from chapter and number: chapter 3, number 21 is 10321. The first
            // number without a row ends the chapter, so a gap would hide the stages behind it.
            const int id = 10000 + chapter * 100 + number;
            if (!table("defineSection").contains(std::to_string(id))) break;
            const Json& stage = table("defineSection")[std::to_string(id)];
            int repeats = 0;
            // While the level is too low for this stage, its own reward is added again and again;
            // the count is how often a player would have to repeat.
            for (; level < stage["lvRequire"]; ++repeats) gain(stage["xpReward"]);
            EXPECT_LE(repeats, 38) << id << " from level " << level;
            // The one regular win, together with the thanks of the quest for it. A stage without
            // such a quest adds 0.
            gain(stage["xpReward"].get<int>() + thanked[id]);
        }
    EXPECT_GE(level, 45);
}
