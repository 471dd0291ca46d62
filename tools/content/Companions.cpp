/*
 * Turns the "companions" and "roster" sources into table rows for pets, goddesses and runes, and
 * passes on what their pictures are made of. The roster says which pets and goddesses there are;
 * "companions" adds words and gifts, looked up under the id written as text, and lists the runes.
 * The four steps of makeCompanions share only the Content they fill. Gift skills are tied to pets
 * by id text alone, so makeGifts and makePets must build that id alike.
 */
#include "Balance.hpp"
#include "Growth.hpp"
#include "Rewards.hpp"

#include <fmt/format.h>

// Who goes along without fighting in the line: pets, goddesses and the runes they wear.

constexpr int goddessLevels = 15;
// Runes start at level 0, so each star has six rows, 0 to 5.
constexpr int runeStars = 5, runeLevels = 5;

// The pet's big moment, which reaches everyone on the screen.
static std::string addPetSkill(Content& content, const std::string& pet, bool magic)
{
    const Json& words = content.source("companions")["pets"][pet];
    const std::string id = "skill_" + pet;
    for (int level = 1; level <= skillLevels; ++level) {
        // Level 1 deals 300%, level 2 330%. The same number goes into the text and the effect, so
        // the two cannot drift apart.
        const int percent = 270 + 30 * level;
        Json& row = skillRow(content, id, level, words["skill"]);
        row["description"] =
            fmt::format("{}对满屏敌人造成{}%伤害。", words["text"].get<std::string>(), percent);
        row["type"] = 1;
        row["ani"] = "full_screen_attack";
        // Gives 1, 10, 15, 20 and so on: only the first level leaves the steps of five.
        row["player_level"] = level == 1 ? 1 : 5 * level; // of the pet
        row["cd"] = 40;
        row["aim_type"] = 3;
        row["target_num"] = 99;
        row["affect_range"] = 21;
        row["target_range"] = 10;
        row["effects"] = Json::array({{{"effect_id", magic ? "m_damage" : "p_damage"},
                                       {"probability", 100},
                                       {"percent", percent},
                                       {"value", 0}}});
    }
    return id;
}

// What a master has from a pet grows with the pet's stars, so its text is the same at all levels.
static void makeGifts(Content& content)
{
    for (const auto& [gift, words] : content.source("companions")["gifts"].items())
        for (int level = 1; level <= skillLevels; ++level) {
            Json& row = skillRow(content, "skill_gift_" + gift, level, words["name"]);
            row["description"] = words["text"].get<std::string>() + "天生就会，星级越高帮得越多。";
            row["type"] = 3;
            row["target_type"] = 0;
        }
}

static void makePets(Content& content)
{
    for (const Json& figure : content.source("roster")["pets"]) {
        const std::string id = std::to_string(figure["id"].get<int>());
        const bool magic = figure["type"] != 1;
        // Looked up by the roster's id, so each pet there needs an entry in "companions": a const
        // lookup adds no missing key.
        const Json& gifts = content.source("companions")["pets"][id]["gifts"];
        Json passive = Json::array();
        for (const auto& gift : gifts) passive.push_back("skill_gift_" + gift.get<std::string>());
        // Holds what is the same at every star. Building it also writes the pet's skill rows,
        // since addPetSkill returns the id only after filling them.
        Json row = {{"pet_id", id},
                    {"pet_name", figure["name"]},
                    {"pet_type", std::to_string(figure["type"].get<int>())},
                    {"pet_icon", figure["icon"]},
                    {"model_icon", std::to_string(figure["model"].get<int>())},
                    {"lead_type", 4},
                    {"mood_recovery_time", 6},
                    {"fight_mood_cost", 5},
                    {"active_skill", addPetSkill(content, id, magic)},
                    {"passive_skills", passive}};
        for (int star = 1; star <= growth::stars; ++star) {
            row["star"] = star;
            // Every star brings the same set of columns, so reusing one row leaves nothing behind
            // from the star before.
            row.update(growth::petColumns(magic, gifts, star));
            // Star first, then id: star 3 of pet 12 is "312".
            content.table("definePet")[std::to_string(star) + id] = row;
        }
        content.looks("hero")[std::string(row["model_icon"])] = figure["look"];
    }
}

// Three toys for each goddess, a few more of them for every level.
static std::string toysFor(int goddess, int amount)
{
    // Goddess 1 has toys 160001 to 160003, goddess 2 starts at 160004. wishedBy in Goods.cpp
    // reckons back from toy to goddess by place in the roster, so types must count up from 1 in
    // that order.
    const int first = 160000 + 3 * goddess - 2;
    // Half and a third are rounded up, so no toy drops to zero: 10 of the first go with 5 and 4 of
    // the others.
    return fmt::format("{}|{}&{}|{}&{}|{}", first, amount, first + 1, (amount + 1) / 2, first + 2,
                       (amount + 2) / 3);
}

static void makeGoddesses(Content& content)
{
    for (const Json& figure : content.source("roster")["goddesses"]) {
        const int type = figure["id"];
        // A copy, because the text is renamed below and the source is kept for later readers.
        Json words = content.source("companions")["goddesses"][std::to_string(type)];
        words["description"] = words["text"];
        words.erase("text");
        for (int level = 1; level <= goddessLevels; ++level) {
            // Level, then type, with nothing between: level 12 of goddess 3 is "123". Types need
            // to stay at one digit, or level 1 of 12 would meet level 11 of 2 at "112".
            Json& row = content.table("defineGoddess")[fmt::format("{}{}", level, type)];
            row = {{"type", type},
                   {"level", level},
                   {"name", figure["name"]},
                   {"model", figure["model"]},
                   {"material", toysFor(type, 2 + 2 * level)},
                   {"form_material", toysFor(type, 10) + "," + toysFor(type, 25)}};
            // Comes last, so a hand-written key wins over one set above.
            row.update(words);
        }
        content.looks("goddess")[fmt::format("{:03}", type)] = figure["look"];
    }
}

// A rune's next level takes pieces of its own star, and from the third level on some of the star
// below; taking it apart gives half of all that back.
static void makeRuneLevels(Content& content)
{
    // Star 3 with 4 pieces gives "3|4&2|2". Star 1 has no star below, and amounts under 3 ask for
    // none of it.
    const auto pieces = [](int star, int amount) {
        std::string text = fmt::format("{}|{}", star, std::max(1, amount));
        if (star > 1 && amount >= 3) text += fmt::format("&{}|{}", star - 1, amount / 2);
        return text;
    };
    for (int star = 1; star <= runeStars; ++star)
        for (int level = 0; level <= runeLevels; ++level) {
            // Star 2 costs 2000 from level 0 and 4000 from level 1, before rounding. The top level
            // has no price but keeps its row, which says what taking it apart gives.
            const int price =
                level < runeLevels ? balance::round(500.0 * star * star * (level + 1)) : 0;
            content.table("defineRuneUpgrade")[fmt::format("{}|{}", star, level)] = {
                {"star", star},
                {"level", level},
                {"piece_cash", 4 * star * star},
                {"upgrade_coin", price},
                {"upgrade_piece", level < runeLevels ? pieces(star, 2 * level + 2) : ""},
                {"decompose_energy", 5 * star * (level + 1)},
                {"decompose_piece", pieces(star, level * (level + 1) / 2 + 1)}};
        }
}

static void makeRunes(Content& content)
{
    int id = 0;
    for (const Json& rune : content.source("companions")["runes"]) {
        // Ids follow the order of the list, from 1, so a rune put in the middle renumbers all
        // after it. The count goes up here, before the row uses it.
        const std::string icon = fmt::format("rune_{}.png", ++id);
        content.table("defineRune")[std::to_string(id)] = {
            {"rune_id", id}, {"name", nameOf(rune)}, {"icon", icon}};
        content.looks("rune")[icon] = {{"body", pictureOf(rune)}};
    }
    makeRuneLevels(content);
}

void makeCompanions(Content& content)
{
    makeGifts(content);
    makePets(content);
    makeGoddesses(content);
    makeRunes(content);
}
