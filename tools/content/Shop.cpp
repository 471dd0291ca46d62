/*
 * Turns the shop, lottery and roster sources into the tables for goods, money packs, VIP levels,
 * prizes and point rewards. The order in makeShop counts: the shelves are filled and discounted
 * first, so that the month's card and the VIP gifts, which join the same store table later, stay
 * out of the fortnightly discounts. Goods enter that table through addGoods, which hands back the
 * row for the caller to restrict or reprice. Sources name goods in words and reward() or rewards()
 * finds their ids, while the shelves are read from the item and equipment tables, so those must be
 * filled before.
 */
#include "Balance.hpp"
#include "Rewards.hpp"

#include <fmt/chrono.h>

#include <array>
#include <chrono>
#include <cmath>
#include <map>
#include <stdexcept>

// Everything that is bought: the shop's shelves, diamonds for money, what VIP levels grant, prizes
// of the lottery, and the goods for points.

enum Shelf
{
    Equipment = 1,
    SkillBooks = 2,
    Items = 3,
    VipGifts = 4
};

static Json& addGoods(Content& content, const std::string& id, const Json& goods, Shelf shelf,
                      int cash)
{
    // Both ends of the discount lie in 2000, so a new row has no discount running. Whoever sets a
    // lower price must also move the end date.
    static const char* never = "2000-01-01 00:00:00";
    // The id must be a number in text, for std::stoi reads it. A row already under that id is
    // replaced whole, so changes to a row belong after this call.
    Json& row = content.table("defineStore")[id];
    row = {{"id", std::stoi(id)},
           {"name", goods["name"]},
           {"icon", goods["icon"]},
           {"description", goods["description"]},
           {"big_type", static_cast<int>(shelf)},
           {"restrict_way", 0},
           {"require_num", 0},
           {"buy_max_num", 999},
           {"coin", 0},
           {"cash", cash},
           {"coin_discount_price", 0},
           {"cash_discount_price", cash},
           {"discount_start_time", never},
           {"discount_end_time", never},
           {"rmb", 0}};
    return row;
}

// Who may buy: 1 asks for a player's level, 2 for a VIP level.
static void restrict(Json& row, int way, int level)
{
    row["restrict_way"] = way;
    row["require_num"] = level;
}

// Goods that are cheaper for two weeks each.
static void makeFortnights(Content& content, const Json& offers)
{
    using namespace std::chrono;
    const Json& fortnights = offers["fortnights"];
    const auto from = fortnights["from"].get<std::array<int, 3>>();
    sys_seconds start = sys_days(year(from[0]) / from[1] / from[2]);
    for (auto& [id, row] : content.table("defineStore").items()) {
        const int price = row["cash"];
        const auto less = static_cast<int>(std::lround(price * fortnights["share"].get<double>()));
        // Besides equipment and goods with an offer of their own, this skips what is too cheap for
        // the share to show: at a share of 0.8 a price of 1 rounds back to 1. Skipped goods use up
        // no fortnight.
        if (row["big_type"] == Equipment || offers["goods"].contains(row["name"]) || less == price)
            continue;
        row["cash_discount_price"] = less;
        row["discount_start_time"] = fmt::format("{:%F %T}", start);
        // start moves on inside this line, so the row's own start must be written first. From 1
        // March the first goods run until 14 March 23:59:59 and the next begin on 15 March at
        // 00:00:00, with no gap or overlap.
        row["discount_end_time"] = fmt::format("{:%F %T}", (start += weeks(2)) - seconds(1));
    }
}

static void makeShelves(Content& content)
{
    constexpr int page = 8, book = 9, soul = 10, toy = 16;
    for (const auto& [id, item] : content.table("defineItem").items()) {
        const int type = std::stoi(item["type"].get<std::string>()), cash = item["buy_cash"];
        if (cash > 0 && type != page && type != soul && type != toy)
            addGoods(content, id, item, type == book ? SkillBooks : Items, cash);
    }
    for (const auto& [id, piece] : content.table("defineEquip").items()) {
        const int quality = piece["quality"];
        if (quality >= 2 && piece["is_sellable"] == 1)
            restrict(addGoods(content, id, piece, Equipment, balance::equipmentCash(quality)), 1,
                     piece["card_level"]);
    }
    const Json& offers = content.source("shop")["offers"];
    makeFortnights(content, offers);
    // makeFortnights has skipped these names, so their start date still lies in 2000, and moving
    // the end alone makes the offer run until its date. The goods must be on a shelf already,
    // since the new price is a share of the row's cash.
    for (const auto& [name, share] : offers["goods"].items()) {
        Json& row = content.table("defineStore")[std::to_string(reward(content, name).id)];
        row["cash_discount_price"] = std::lround(row["cash"].get<int>() * share.get<double>());
        row["discount_end_time"] = dateOf(offers["until"]);
    }
}

// What the first purchase of a pack multiplies is sold as it is from then on. The month's card
// stands on the shelf too, but is paid in money.
static void makeRecharge(Content& content)
{
    static const std::map<std::string, int> ways = {{"plain", 0},        {"goods", 0},
                                                    {"present", 3},      {"first double", 4},
                                                    {"first triple", 4}, {"month", 0}};
    constexpr int diamondsPerYuan = 100, monthlyDiamonds = 4000;
    // Ids follow the order of the packs in the source, so a pack put in the middle renumbers those
    // behind it.
    int id = 1;
    for (const Json& pack : content.source("shop")["recharge"]) {
        const std::string way = pack["way"];
        const int yuan = pack["yuan"];
        // A pack of 30 yuan holds 3000 diamonds; as "present" it adds 15 percent, which is 450
        // before balance::round.
        const int diamonds = way == "month"   ? monthlyDiamonds
                             : way == "goods" ? 0
                                              : yuan * diamondsPerYuan;
        content.table("defineIap")[std::to_string(id)] = {
            {"id", std::to_string(id)},
            {"name", pack["name"]},
            {"pack_level", std::to_string(pack["level"].get<int>())},
            {"promo_way", std::to_string(ways.at(way))},
            {"original_price", std::to_string(yuan)},
            {"new_price", std::to_string(yuan)},
            {"original_amount", std::to_string(diamonds)},
            {"new_amount", std::to_string(diamonds)},
            {"present_amount",
             std::to_string(way == "present" ? balance::round(diamonds * 0.15) : 0)},
            {"first_multiple", std::to_string(way == "first triple"   ? 3
                                              : way == "first double" ? 2
                                                                      : 1)}};
        // A pack with a first-purchase bonus gets a twin without it: pack 2 also becomes row 102,
        // with promo_way 0 and a multiple of 1. The twin is a copy, so the first row keeps its
        // bonus. The ids stay apart as long as there are no more than 100 packs.
        if (way.starts_with("first")) {
            constexpr int plainPacks = 100;
            Json plain = content.table("defineIap")[std::to_string(id)];
            plain.update({{"id", std::to_string(plainPacks + id)},
                          {"promo_way", std::to_string(ways.at("plain"))},
                          {"first_multiple", "1"}});
            content.table("defineIap")[std::to_string(plainPacks + id)] = plain;
        }
        ++id;
        if (way != "month") continue;
        const std::string card = std::to_string(reward(content, pack["name"]).id);
        addGoods(content, card, content.table("defineItem")[card], Items, 0)["rmb"] = yuan;
    }
}

static void makeVipGift(Content& content, int level, const std::string& labelled)
{
    const std::string id = std::to_string(70002 + level), icon = fmt::format("item_{}.png", id);
    // Each line is a name and a count, which rewards() resolves. A level 7 gift holds 14, 210, 7
    // and 140000 of these, and from level 6 on a book comes in front, here with 2 copies.
    Json contents = {fmt::format("抽奖券 {}", 2 * level), fmt::format("强化石 {}", 30 * level),
                     fmt::format("体力棒 {}", level), fmt::format("金币 {}", 20000 * level)};
    if (level >= 6) contents.insert(contents.begin(), fmt::format("绝学·上册 {}", level - 5));
    const Json inside = rewards(content, contents);
    // The description and use_setting are both made from the resolved list, so what the text
    // promises and what opening gives stay the same.
    Json uses = Json::array();
    for (const auto& line : inside)
        uses.push_back({{"effect_type", line["type"]},
                        {"effect_id", line["id"]},
                        {"effect_value", line["num"]}});
    // The item must be complete before addGoods, which copies its name, icon and description into
    // the store row.
    Json& item = content.table("defineItem")[id];
    item = {{"item_id", id},
            {"name", nameOf(labelled)},
            {"icon", icon},
            {"description",
             fmt::format("VIP{}的老朋友，每人一份。\n打开都归你：{}。", level, namesOf(inside))},
            {"type", "7"},
            {"can_sell", 0},
            {"sell_coin", 0},
            {"buy_cash", 0},
            {"system_broadcast", 1},
            {"compose_setting", ""},
            {"use_setting", uses}};
    content.looks("item")[icon] = {{"body", pictureOf(labelled)}};
    Json& row = addGoods(content, id, item, VipGifts, 100 * level);
    restrict(row, 2, level);
    row["buy_max_num"] = 1;
}

static void makeVip(Content& content)
{
    const Json& vip = content.source("shop")["vip"];
    const int last = static_cast<int>(vip["yuan"].size()) - 1;
    for (int level = 0; level <= last; ++level) {
        Json& row = content.table("defineVip")[std::to_string(level)];
        row = {{"level", std::to_string(level)},
               {"cash", vip["yuan"][static_cast<std::size_t>(level)]}};
        // A grant has three numbers: for level 0, for level 1 and for the last level; the levels
        // between lie on a straight line. With 0, 10 and 100 and a last level of 10, level 4 gets
        // 10 + 90 * 3 / 9 = 40.
        for (const auto& [name, at] : vip["grants"].items())
            row[name] = level == 0 ? at[0].get<long>()
                                   : std::lround(std::lerp(at[1].get<double>(), at[2].get<double>(),
                                                           (level - 1.0) / (last - 1)));
        if (level > 0)
            makeVipGift(content, level, vip["gifts"][static_cast<std::size_t>(level - 1)]);
    }
}

// A hero among the prizes, by name; null when the name is something else's.
static Json heroPrize(Content& content, const std::string& name)
{
    // The id puts the star in front: a hero with rare 4 and id 27 becomes 40027. Null tells both
    // callers to look the name up with reward() instead.
    for (const Json& hero : content.source("roster")["mercenaries"])
        if (hero["name"] == name)
            return {{"star", hero["rare"]},
                    {"id", 10000 * hero["rare"].get<int>() + hero["id"].get<int>()}};
    return nullptr;
}

// How the screen shows a prize off: 1 equipment, 2 item, 3 hero.
static Json previewOf(Content& content, const std::string& name)
{
    if (const Json hero = heroPrize(content, name); !hero.is_null())
        return {{"type", "3"},           {"icon", ""},
                {"name", name},          {"description", name + "在奖池里等你很久了。"},
                {"item_id", hero["id"]}, {"star", hero["star"]}};
    const Reward prize = reward(content, name);
    const Json& goods =
        content.table(prize.kind == 5 ? "defineEquip" : "defineItem")[std::to_string(prize.id)];
    Json row = {{"type", prize.kind == 5 ? "1" : "2"},
                {"icon", goods["icon"]},
                {"name", name},
                {"description", goods["description"]}};
    if (prize.kind == 5) row["quality"] = goods["quality"];
    return row;
}

// The server draws by weight; "type" is a drawn thing's: 1000 an item, 1001 equipment, 1002 a hero.
static void makeLottery(Content& content)
{
    // Both counters run on across the pools, because each table holds all pools together and a
    // restart would overwrite earlier rows.
    int prize = 0, slot = 0;
    for (const auto& [pool, data] : content.source("lottery").items()) {
        content.table("lotteryPools")[pool] = {{"price", data["price"]},
                                               {"free_seconds", data["freeEvery"]}};
        for (const std::string name : data["shown"])
            content.table("LotteryIcon")[std::to_string(++slot)] = previewOf(content, name);
        for (const auto& [text, weight] : data["prizes"].items()) {
            Json row = {{"pool", pool}, {"weight", weight}};
            if (const Json hero = heroPrize(content, text); !hero.is_null()) {
                row.update({{"reward_id", hero["id"]}, {"type", 1002}, {"num", 1}});
            } else {
                const Reward won = reward(content, text);
                row.update({{"reward_id", won.id},
                            {"type", won.kind == 5 ? 1001 : 1000},
                            {"num", std::stoi(won.num)}});
            }
            content.table("defineLottery")[std::to_string(++prize)] = row;
        }
    }
}

static void makePointGoods(Content& content, const std::string& points, const std::string& table)
{
    int number = 0;
    // A row gives a single reward, still wrapped in a list because rewards() takes one.
    for (const auto& [text, price] : content.source("shop")[points].items())
        content.table(table)[std::to_string(++number)] = {
            {"reward_list", rewards(content, Json::array({text}))}, {"price", price}};
}

void makeShop(Content& content)
{
    makeShelves(content);
    makeRecharge(content);
    makeVip(content);
    makeLottery(content);
    makePointGoods(content, "score", "defineScoreReward");
    makePointGoods(content, "honour", "honourGoods");
}
