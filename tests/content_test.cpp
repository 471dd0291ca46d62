#include <gmock/gmock.h>
#include <nlohmann/json.hpp>

#include <filesystem>
#include <fstream>
#include <map>

using namespace testing;
using Json = nlohmann::json;

// A definition table as it ships.
static const Json& table(const std::string& name)
{
    static std::map<std::string, Json> read;
    Json& rows = read[name];
    if (rows.is_null()) rows = Json::parse(std::ifstream(GAME_RESOURCES "/" + name + ".json"));
    return rows;
}

static std::string text(const Json& value)
{
    return value.is_string() ? value.get<std::string>() : value.dump();
}

// Whether a reward line names something that exists.
static bool resolves(const Json& kind, const Json& id)
{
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
}

TEST(Content, GoodsGiveAndMakeThingsThatExist)
{
    for (const auto& [id, item] : table("defineItem").items()) {
        for (const auto& use : item["use_setting"])
            EXPECT_TRUE(resolves(use["effect_type"], use["effect_id"])) << id << ": " << use;
        if (item["type"] == "8")
            EXPECT_EQ(table("defineItem")[text(item["compose_setting"]["product_id"])]["type"], "9")
                << id;
    }
}

TEST(Content, StrongerEquipmentIsWorthMoreAndCostsMore)
{
    for (const auto& [id, piece] : table("defineEquip").items()) {
        const Json *last = nullptr, &rows = table("defineEquipStrengthen");
        for (int level = 0; level <= 50; ++level) {
            const Json& row = rows.at(id + "|" + std::to_string(level));
            if (last)
                for (const auto& [name, value] : row["attributes"].items())
                    EXPECT_GE(value, (*last)["attributes"][name]) << id << " at " << level;
            if (last) EXPECT_GE(row["coin_cost"], (*last)["coin_cost"]) << id << " at " << level;
            last = &row;
        }
    }
}

TEST(Content, EveryPictureOfALookExists)
{
    const std::filesystem::path pictures =
        GAME_SOURCES "/node_modules/@lobehub/fluent-emoji-3d/assets";
    for (const auto& [kind, looks] : table("looks").items())
        for (const auto& [name, look] : looks.items())
            for (const char* part : {"body", "weapon", "shot", "badge"})
                if (look.contains(part))
                    EXPECT_TRUE(exists(pictures / (text(look[part]) + ".webp")))
                        << kind << " " << name;
}
