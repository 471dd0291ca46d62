#include "Balance.hpp"
#include "Rewards.hpp"

#include <fmt/format.h>

#include <algorithm>
#include <cmath>

// What fills the bag: items, heroes' souls and equipment with all its levels of strength.

static void addPicture(Content& content, Json& row, const std::string& labelled,
                       const std::string& icon)
{
    row["name"] = nameOf(labelled);
    row["icon"] = icon;
    content.looks("item")[icon] = {{"body", pictureOf(labelled)}};
}

// One in the game's tables; the goods that announce themselves to the whole server have 2.
static int broadcast(bool announced)
{
    return announced ? 2 : 1;
}

static void makeItems(Content& content)
{
    const Json groups = content.source("items");
    Json& table = content.table("defineItem");
    for (const auto& [group, kind] : groups.items()) {
        for (const auto& [id, item] : kind["items"].items()) {
            const int cash = item.value("cash", kind.value("cash", 0));
            Json& row = table[id];
            row["item_id"] = id;
            addPicture(content, row, item["name"],
                       item.value("icon", fmt::format("item_{}.png", id)));
            if (item.contains("colour")) { // of its picture, for what would look like another thing
                Json& look = content.looks("item")[std::string(row["icon"])]["body"];
                look = std::string(look) + " " + std::string(item["colour"]);
            }
            row["description"] = item["text"];
            row["type"] = std::to_string(kind["type"].get<int>());
            row["can_sell"] = cash > 0 && kind.value("sellable", true) ? 1 : 0;
            row["sell_coin"] = balance::round(cash * balance::coinsPerDiamond * 0.2);
            row["buy_cash"] = cash;
            row["system_broadcast"] = broadcast(cash >= 250);
            row["compose_setting"] = "";
            if (item.contains("makes"))
                row["compose_setting"] = {
                    {"product_id", item["makes"]}, {"soul_num", 10}, {"cost_num", 500}};
        }
    }
}

// Each goddess wants three toys.
static std::string wishedBy(Content& content, const std::string& toy)
{
    constexpr int firstToy = 160001, wishes = 3;
    const Json goddesses = content.source("roster")["goddesses"];
    return goddesses.at(static_cast<std::size_t>((std::stoi(toy) - firstToy) / wishes))["name"];
}

// A joke alone tells nobody what a thing is for. What stands in braces is filled in.
static void addUse(Content& content, const std::string& id, const Json& item, std::string use)
{
    if (use.empty()) return;
    const auto fill = [&use](const std::string& place, const auto& words) {
        if (const auto at = use.find(place); at != std::string::npos)
            use.replace(at, place.size(), words());
    };
    Json& row = content.table("defineItem")[id];
    Json inside = item.value("gives", Json::array());
    if (item.contains("opens"))
        for (const auto& [prize, chance] : item["opens"].items()) inside.push_back(prize);
    inside = rewards(content, inside);
    fill("{n}", [&] { return std::to_string(inside.at(0)["num"].get<int>()); });
    fill("{names}", [&] { return namesOf(inside); });
    fill("{goddess}", [&] { return wishedBy(content, id); });
    row["description"] = row["description"].get<std::string>() + "\n" + use;
}

// What using an item gives. It may name any other goods, so it is filled in when all are there.
static void makeUses(Content& content)
{
    Json& table = content.table("defineItem");
    for (const auto& [group, kind] : content.source("items").items()) {
        for (const auto& [id, item] : kind["items"].items()) {
            Json uses = Json::array();
            for (const auto& line : rewards(content, item.value("gives", Json::array())))
                uses.push_back({{"effect_type", line["type"]},
                                {"effect_id", line["id"]},
                                {"effect_value", line["num"]}});
            if (item.contains("opens")) {
                uses.push_back({{"effect_type", 9}, {"effect_id", 0}, {"effect_value", 1}});
                table[id]["prizes"] = prizes(content, item["opens"]);
            }
            table[id]["use_setting"] = uses;
            addUse(content, id, item, item.value("use", kind.value("use", "")));
        }
    }
}

// A hero joins for as many pieces of its soul as it is rare.
static void makeSouls(Content& content)
{
    for (const auto& hero : content.source("roster")["mercenaries"]) {
        const int rare = hero["rare"];
        const std::string id = std::to_string(hero["soul"].get<int>());
        const std::string name = hero["name"];
        content.table("defineItem")[id] = {
            {"item_id", id},
            {"name", name + "之魂"},
            {"icon", fmt::format("item_{}.png", id)},
            {"description",
             fmt::format("集齐{}片，去“英雄－升星”请{}来。\n人已经来了，就用来升星。", 10 * rare,
                         name)},
            {"type", "10"},
            {"can_sell", 0},
            {"sell_coin", 0},
            {"buy_cash", 15 * rare},
            {"system_broadcast", broadcast(rare >= 3)},
            {"compose_setting",
             {{"product_id", 10000 * rare + hero["id"].get<int>()},
              {"soul_num", 10 * rare},
              {"cost_num", 2000 * rare}}},
            {"use_setting", Json::array()}};
        content.looks("item")[fmt::format("item_{}.png", id)] = {{"body", hero["look"]["body"]}};
    }
}

// What the best piece of a slot adds when it is strengthened all the way. Ratings such as hit and
// crit count in hundredths of a percent.
static Json fullWorth(int type, int role)
{
    switch (type) {
    case 1: return {{role == 3 ? "base_ma" : "base_pa", 900}};
    case 2: return {{"base_hp", 12000}};
    case 3: return {{"base_arm", 450}, {"base_mr", 450}};
    case 5: return {{"base_cs", 1500}, {"base_tgs", 1200}};
    default: return {{"base_hit", 1000}, {"base_avo", 1000}};
    }
}

static void makeStrengths(Content& content, int id, int type, int role, int quality)
{
    for (int level = 0; level <= balance::highestStrength(quality); ++level) {
        Json attributes = fullWorth(type, role);
        for (auto& [name, value] : attributes.items())
            value = std::lround(value.get<int>() * balance::equipmentWorth(quality, level));
        const int stones = balance::strengthenStones(quality, level);
        content.table("defineEquipStrengthen")[fmt::format("{}|{}", id, level)] = {
            {"attributes", attributes},
            {"coin_cost", balance::strengthenCoins(quality, level)},
            {"item_cost",
             stones ? Json::array({{{"item_id", 50001}, {"num", stones}}}) : Json::array()},
            {"success_rate", balance::strengthenChance(quality, level)},
            {"sell_price", balance::equipmentSellPrice(quality, level)}};
    }
}

static void addPiece(Content& content, int id, int type, int role, int quality,
                     const std::string& labelled, const std::string& text)
{
    static const char* users[] = {"", "战士", "猎人", "法师"};
    static const char* gains[] = {"", "攻击", "生命", "防御", "", "暴击和抗暴", "闪避和命中"};
    constexpr int weapon = 1; // all else fits everybody, whoever it was made for
    const int user = type == weapon ? role : 0;
    constexpr int onMenu = 1105; // stands for all equipment on a menu, under a name of its own
    Json& row = content.table("defineEquip")[std::to_string(id)];
    row["equip_id"] = id;
    addPicture(content, row, labelled,
               id == onMenu ? "05_zhanshiwuqi.png" : fmt::format("equip_{}.png", id));
    row["description"] = fmt::format("{}\n{}{}级可穿，加{}。", text, users[user],
                                     balance::equipmentLevel(quality), gains[type]);
    row["quality"] = quality;
    row["type"] = type;
    row["role_type"] = user;
    row["is_sellable"] = id >= 1000 ? 1 : 0; // nor do shops and enemies have the props
    row["card_level"] = balance::equipmentLevel(quality);
    row["system_broadcast"] = broadcast(quality >= 4);
    makeStrengths(content, id, type, role, quality);
}

// Equipment ids tell slot, occupation and quality: 1305 is the best weapon of the mages. Only the
// props that the hero of the opening battle wears have ids of their own.
static void makeEquipment(Content& content)
{
    static const char* occupations[] = {"any", "warrior", "hunter", "mage"};
    for (const auto& [slot, pieces] : content.source("equipment").items()) {
        const int type = pieces["type"];
        for (int role = 0; role < 4; ++role) {
            const Json own = pieces.value(occupations[role], Json::object());
            int quality = 0;
            for (const auto& [name, text] : own.items()) {
                ++quality;
                addPiece(content, type * 1000 + role * 100 + quality, type, role, quality, name,
                         text);
            }
        }
        if (!pieces.contains("opening")) continue;
        const Json& piece = pieces["opening"];
        addPiece(content, piece[0], type, pieces.contains("any") ? 0 : 1, 4, piece[1], piece[2]);
    }
}

void makeGoods(Content& content)
{
    makeItems(content);
    makeSouls(content);
    makeEquipment(content);
    makeUses(content);
}
