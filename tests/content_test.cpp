/*
 * Checks the shipped definition tables against each other and against the ids that the code relies
 * on. Every test reads its tables through table(), which parses a file once and keeps it for the
 * rest of the run. Ids appear in them both as numbers and as text, so text() brings them to one
 * form before they are compared or looked up. Many keys are put together from several numbers, and
 * the tests build them in the same way.
 */
#include "engine/Files.hpp"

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
    // References to a map's entries stay valid when others are added, so callers may hold one
    // table while reading the next. If parsing throws, the entry stays null and the next call
    // tries again.
    static std::map<std::string, Json> read;
    Json& rows = read[name];
    if (rows.is_null())
        rows = Json::parse(std::ifstream(engine::builtResources() / (name + ".json")));
    return rows;
}

static std::string text(const Json& value)
{
    // A string is returned without its quotes, so the number 4 and the text "4" both become 4.
    return value.is_string() ? value.get<std::string>() : value.dump();
}

// Whether a reward line names something that exists.
static bool resolves(const Json& kind, const Json& id)
{
    // Kind 4 is looked up among items and kind 5 among equipment. Any other kind names no thing
    // and must carry the id 0.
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
    for (const int id : {32, 33, 36, 37}) // what the hero of the opening battle wears
        EXPECT_TRUE(table("defineEquip").contains(std::to_string(id))) << id;
    for (const int id : {12996, 12997, 12998, 12999, 20001})
        EXPECT_TRUE(table("defineCard").contains(std::to_string(id))) << id;
    for (int skill = 2; skill <= 7; ++skill)
        EXPECT_TRUE(table("defineSkill").contains("skill_zs_" + std::to_string(skill) + ",1"));
}

TEST(Content, GoodsGiveAndMakeThingsThatExist)
{
    for (const auto& [id, item] : table("defineItem").items()) {
        for (const auto& use : item["use_setting"])
            EXPECT_TRUE(resolves(use["effect_type"], use["effect_id"])) << id << ": " << use;
        // Only goods of type 8 are made into something, and their product must be of type 9.
        if (item["type"] != "8") continue;
        const std::string made = text(item["compose_setting"]["product_id"]);
        EXPECT_EQ(text(table("defineItem")[made]["type"]), "9") << id;
    }
}

TEST(Content, StrongerEquipmentIsWorthMoreAndCostsMore)
{
    for (const auto& [id, piece] : table("defineEquip").items()) {
        const Json *last = nullptr, &rows = table("defineEquipStrengthen");
        for (int level = 0; level <= 50; ++level) {
            // Keys join the piece and its level, such as "32|0". A missing row throws here and
            // ends the test.
            const Json& row = rows.at(id + "|" + std::to_string(level));
            // Level 0 has nothing before it. From then on, each row is compared with the one
            // below; equal values are allowed, smaller ones are not.
            if (last) {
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
    // The pictures are looked for in the installed node package, so that has to be there for this
    // test to pass.
    const std::filesystem::path pictures =
        engine::sourceFolder() / "node_modules/@lobehub/fluent-emoji-3d/assets";
    for (const auto& [kind, looks] : table("looks").items())
        for (const auto& [name, look] : looks.items())
            for (const char* part : {"body", "weapon", "shot", "badge"}) {
                // A look need not have all four parts, but a part it names must have its picture.
                if (!look.contains(part)) continue;
                EXPECT_TRUE(exists(pictures / (text(look[part]) + ".webp"))) << kind << " " << name;
            }
}

static std::string roleId(int star, int type)
{
    // Star 2 of type 1001 gives 20000 + 1001, so "21001".
    return std::to_string(star * 10000 + type);
}

// The ids in a list column; an empty text stands for none.
static Json idsOf(const Json& column)
{
    return column.is_array() ? column : Json::array();
}

TEST(Content, EverySkillOfARoleExistsAtAllLevels)
{
    // A set, because roles and pets may share skills and each needs checking only once.
    std::set<std::string> skills;
    for (const auto& [id, role] : table("defineCard").items()) {
        if (const std::string attack = role["normal_attack"]; !attack.empty())
            skills.insert(attack);
        for (const char* list : {"active_skills", "auto_skills", "passive_skills"})
            for (const auto& skill : idsOf(role[list])) skills.insert(skill);
    }
    for (const auto& [id, pet] : table("definePet").items()) {
        skills.insert(pet["active_skill"]);
        for (const auto& skill : pet["passive_skills"]) skills.insert(skill);
    }
    // Guards the loop below, which would pass without checking anything if no skills had been
    // collected.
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
    std::vector<int> heroes = {1, 4, 5};
    // With the three above, this makes 36 types, each with six stars.
    for (int type = 1001; type <= 1033; ++type) heroes.push_back(type);
    for (const int type : heroes)
        for (int star = 1; star <= 6; ++star) {
            const Json& role = table("defineCard").at(roleId(star, type));
            EXPECT_EQ(role["lead_type"], type < 1000 ? 1 : 2);
            if (type > 1000) {
                // Follows a full circle: the role breaks down into a soul, and the soul's product
                // must be the same type again. The remainder by 10000 drops the star, so 21001
                // gives 1001.
                const std::string soul = text(role["decompose_setting"]["item_id"]);
                const Json& made = table("defineItem")[soul]["compose_setting"]["product_id"];
                EXPECT_EQ(made.get<int>() % 10000, type) << soul;
            }
            // The first star has no weaker one to be compared with. From the second on, health
            // must really grow; equal is not enough.
            if (star == 1) continue;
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
        // If the model is already known, emplace keeps the earlier entry and returns it, so this
        // name is compared with the first one found. A new model is compared with itself and
        // passes.
        EXPECT_EQ(names.emplace(model, name).first->second, name) << id;
    }
}

TEST(Content, WhatGrowsHasARowForEveryStep)
{
    // Rows are gathered by what they say, not by their ids, so the order and naming of rows do not
    // matter.
    std::set<std::pair<int, int>> levels;
    for (const auto& [id, row] : table("defineUpgrade").items())
        levels.emplace(row["lead_type"], row["level"]);
    for (const int lead : {1, 2})
        for (int level = 1; level <= 100; ++level) EXPECT_THAT(levels, Contains(Pair(lead, level)));
    for (int star = 1; star <= 6; ++star) {
        EXPECT_TRUE(table("defineStarUpgrade").contains(std::to_string(star)));
        // Star and pet are written one after the other: star 1 of pet 9001 is "19001".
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
            // The level comes first, so level 12 of goddess 3 is "123". A goddess is always one
            // digit here, which keeps the keys distinct.
            const std::string key = std::to_string(level) + std::to_string(goddess);
            std::istringstream toys(table("defineGoddess").at(key)["material"].get<std::string>());
            // Toys are separated by "&", and in each the item's id ends at the bar; what follows
            // it is not checked. Without a bar, the whole piece is taken as the id.
            for (std::string toy; std::getline(toys, toy, '&');)
                EXPECT_EQ(text(table("defineItem")[toy.substr(0, toy.find('|'))]["type"]), "16")
                    << toy;
        }
}
