/*
 * Feeds small handwritten tables and stage texts to the definition loader and the stage plan, and
 * checks what comes out. One group of tests covers reading: kinds of values, keys for lookup, and
 * the message that names the file, row and column of a flaw. Another covers changing and writing
 * rows: updating from a protobuf message, and writing a row that reads back the same. The last
 * group parses a section's texts into headquarters and waves, then spoils one text at a time and
 * expects a refusal.
 */
#include "DefineRecords.pb.h"
#include "rules/definitions/Columns.hpp"
#include "rules/definitions/Definitions.hpp"
#include "rules/definitions/StagePlan.hpp"

#include <gmock/gmock.h>

using namespace testing;

namespace {

// Definitions of a few files; all others are there and empty.
Definitions tables(std::map<std::string, std::string> files)
{
    // Answers "{}" for any table a test doesn't mention, so each test writes only the rows it is
    // about. An absent file is something else: the loader reports that as an error.
    return Definitions(
        [&](const std::string& name) { return files.contains(name) ? files[name] : "{}"; });
}

// Gives the message that ended the load, or an empty text if the load went through.
std::string failure(std::map<std::string, std::string> files)
{
    try {
        tables(std::move(files));
        return "";
    } catch (const std::exception& error) {
        return error.what();
    }
}

} // namespace

TEST(Definitions, ReadNumbersTextsRangesAndWhatIsAbsent)
{
    const Definitions definitions = tables({{"defineCard.json", R"({
        "51205": {"card_type": "1205", "star": 5, "role_type": "2", "lead_type": 3, "card_name": "影子",
                  "model_icon": "", "base_hp": "12", "base_pa": "1|20", "base_ma": 0, "multi_hp": 2.5,
                  "multi_pa": 0, "multi_ma": 0, "multi_arm": 0, "multi_mr": 0,
                  "active_skills": ["301", 302], "auto_skills": "", "passive_skills": "7,8",
                  "extra_monster": {"mst_type": "4", "mst_reward": [{"type": 1, "num": 30}]}}})"}});
    // The row's key "51205" is star 5 followed by type 1205, which is what id() has to build.
    const define::Card& card = definitions.cards.get(define::Card::id(5, 1205));
    EXPECT_EQ(card.card_name, "影子");
    EXPECT_EQ(card.base_hp, 12);
    // "1|20" becomes a range from 1 to 20, while base_hp above is a plain number even though it is
    // written as a text.
    EXPECT_THAT(card.base_pa,
                AllOf(Property(&define::Range::low, 1), Property(&define::Range::high, 20)));
    EXPECT_TRUE(card.base_ma.given()); // 0 is something
    // The row has no base_arm at all, which must stay distinguishable from the 0 of base_ma.
    EXPECT_FALSE(card.base_arm.given());
    // For an optional column, an empty text is the same as no column.
    EXPECT_FALSE(card.model_icon);
    EXPECT_EQ(card.multi_hp, 2.5);
    // Lists may be arrays of texts and numbers, an empty text, or a text with commas; all three
    // end up as lists of texts.
    EXPECT_THAT(card.active_skills, ElementsAre("301", "302"));
    EXPECT_THAT(card.auto_skills, IsEmpty());
    EXPECT_THAT(card.passive_skills, ElementsAre("7", "8"));
    EXPECT_EQ(card.extra_monster->mst_type, 4);
    EXPECT_FALSE(card.extra_monster->mst_lv);
    EXPECT_EQ(card.extra_monster->mst_reward.at(0).num, 30);
    EXPECT_FALSE(card.decompose_setting);
}

TEST(Definitions, TablesAreKeyedAsTheyAreLookedUp)
{
    const Definitions definitions = tables({
        {"defineSkill.json",
         R"({"301,10": {"level": 10, "affect_range": "1,5", "target_range": "2"},
                                 "301,1": {"level": 1}})"},
        {"defineUpgrade.json", R"({"a": {"lead_type": "1", "level": "2", "exp": "300"},
                                   "b": {"lead_type": 2, "level": 2, "exp": 50}})"},
        {"defineVip.json", R"({"x": {"level": "0", "cash": 0}, "y": {"level": "11", "cash": 9}})"},
        {"defineRuneUpgrade.json", R"({"x": {"star": 2, "level": "3", "piece_cash": 4,
                                             "upgrade_piece": "1|20&2|5"}})"},
        {"defineGoddess.json", R"({"312": {"name": "月", "model": 3, "material": "130001|3",
                                           "form_material": "130001|1&130002|2,130003|4"}})"},
        {"definePos.json",
         R"({"1": [[{"x": "1", "y": 2}], [{"x": 3, "y": 4}, {"x": 5, "y": 6}]]})"},
        {"defineFloor.json", R"({"10": {"floor_id": 10, "city_id": 1, "priority": 1},
                                 "9": {"floor_id": 9, "city_id": 1, "priority": 1}})"},
    });
    // "301,10" is split into skill and level, and the skill can be asked for as a text or as a
    // number.
    EXPECT_EQ(definitions.skills.get("301").get(10).level, 10);
    EXPECT_TRUE(definitions.skills.get(301).get(10).affect_range.covers(5));
    EXPECT_FALSE(definitions.skills.get(301).get(10).affect_range.covers(0));
    // "2" also covers -2, so a single number reaches both ways, whereas "1,5" above leaves out 0.
    EXPECT_TRUE(definitions.skills.get(301).get(10).target_range.covers(-2));
    // The row is found by its columns lead_type and level; its key "a" plays no part. The same
    // holds for the vips and runes below, whose rows are called "x" and "y".
    EXPECT_EQ(definitions.upgrades.get(1).get(2), 300);
    EXPECT_EQ(definitions.vips.get("0").cash, 0);
    EXPECT_EQ(definitions.runeUpgrades.get(2).get(3).upgrade_piece.at(1).num, 5);
    // Commas separate the outer groups and & the entries within one. "130001|1&130002|2,130003|4"
    // is thus a group of two and a group of one, and the latter starts with 130003.
    EXPECT_EQ(definitions.goddesses.get(define::Goddess::key(3, 12)).form_material.at(1).at(0).id,
              130003);
    EXPECT_EQ(definitions.positions.get(1).at(1).at(1).y, 6);
    // As texts, "10" would come before "9".
    EXPECT_EQ(definitions.floors.begin()->first, "9"); // in the order of the numbers
    EXPECT_EQ(definitions.floors.find(11), nullptr);
    // get() throws and names file, table key and row, where find() just gives a null pointer.
    EXPECT_THAT([&] { definitions.skills.get(301).get(11); },
                ThrowsMessage<std::out_of_range>("defineSkill.json 301: no row \"11\""));
}

TEST(Definitions, AFlawEndsTheLoadAndNamesItsPlace)
{
    // Valid columns that the chapter cases share; each case then leaves out or spoils next_id
    // alone, so the message can only be about that.
    const std::string chapter = R"("chapter_id": 1, "type": 1, "prev_id": 0)";
    const std::tuple<const char*, std::string, const char*> cases[] = {
        {"defineChapter.json", R"({"1": {)" + chapter + "}}",
         R"(defineChapter.json, row "1", column "next_id": missing)"},
        {"defineChapter.json", R"({"1": {)" + chapter + R"(, "next_id": "x3"}})",
         R"(defineChapter.json, row "1", column "next_id": "x3" is not a number)"},
        {"defineChapter.json", R"({"1": {)" + chapter + R"(, "next_id": 1.5}})",
         R"(defineChapter.json, row "1", column "next_id": 1.5 is not a whole number of 32 bits)"},
        {"defineWorldBoss.json",
         R"({"1": {"boss_id": 1, "double_id": 2, "displayReward": [{"type": 4}, {"id": 1}]}})",
         R"(defineWorldBoss.json, row "1", column "displayReward", entry "2", column "type": missing)"},
        {"defineRune.json", R"({"1": 5})", R"(defineRune.json, row "1": has no columns)"},
        {"defineSkill.json", R"({"301": {"level": 1}})", "defineSkill.json, row \"301\": "},
        {"defineItem.json", "", "defineItem.json: "},
        {"defineItem.json", R"({"1": {"item_id")", "defineItem.json: "},
    };
    // Only the beginning is compared, because some of the expected messages stop after the file or
    // row. Entries are counted from one: entry "2" is the second reward.
    for (const auto& [file, text, message] : cases)
        EXPECT_THAT(failure({{file, text}}), StartsWith(message));
    // nullopt means that the file isn't there. Although all files are missing here, the message is
    // about a single one.
    EXPECT_THAT([] { Definitions([](auto&) { return std::nullopt; }); },
                ThrowsMessage<std::runtime_error>("defineSection.json: missing"));
}

TEST(Definitions, AMessageReplacesOnlyTheColumnsItSets)
{
    define::Section section;
    section.section_id = 10101;
    section.energyRequire = 6;
    section.playSecond = 90;
    pb::DefineSectionItem message;
    message.set_section_id(10101);
    message.set_drawtype("4");
    message.set_energyrequire(0);
    message.set_playsecond("");
    define::update(section, message);
    EXPECT_EQ(section.drawType, 4);
    // A 0 that was set replaces the old 6; it isn't taken for a column left unset.
    EXPECT_EQ(section.energyRequire, 0);
    EXPECT_EQ(section.playSecond, 90) << "an empty text is no number";

    message.set_energyrequire(12);
    message.set_playsecond("soon");
    // The message holds one good column and one bad one. The good 12 must not arrive either, so a
    // section is changed completely or not at all.
    EXPECT_THROW(define::update(section, message), define::Flaw);
    EXPECT_EQ(section.energyRequire, 0) << "half a row was taken over";
}

TEST(Definitions, WhatIsWrittenReadsTheSame)
{
    const std::string file =
        R"({"301,1": {"level": 1, "cname": "斩", "cd": 2.5, "affect_range": "1,5",
        "effects": [{"effect_id": 9, "value": 0}]}})";
    const Definitions first = tables({{"defineSkill.json", file}});
    const define::Json row = define::write(first.skills.get(301).get(1));
    const Definitions second = tables({{"defineSkill.json", define::Json{{"301,1", row}}.dump()}});
    // Compares two written rows rather than the row with the file, since writing settles the form:
    // effect_id goes in as 9 and comes out as "9".
    EXPECT_EQ(row, define::write(second.skills.get(301).get(1)));
    EXPECT_EQ(row["cd"], 2.5);
    EXPECT_EQ(row["affect_range"], "1,5");
    EXPECT_EQ(row["effects"][0], (define::Json{{"effect_id", "9"}, {"value", 0}}));
}

TEST(StagePlan, ReadsTheTextsOfASection)
{
    define::Section section;
    section.hqInfo = "0|home|10,20,96,48.5|10|15";
    section.enemyHqInfo = "|camp|4700,600,96,96|3|42";
    section.heroBirthPosition = "300,400,96,96";
    // Two waves joined by &. The first has an empty field, an "x" where a number belongs and no
    // last two fields; the second has all seven.
    section.enemySetting = "1||10001=3|x|0&4|2.5|20002=1|1.5|1,2,3,4|2|40";
    const auto plan = define::StagePlan::read(section);
    EXPECT_EQ(plan.hero.text(), section.hqInfo);
    EXPECT_EQ(plan.hero.location.height, 48.5f);
    EXPECT_EQ(plan.enemy.hp, 42);
    EXPECT_EQ(plan.heroBirth.y, 400);
    ASSERT_THAT(plan.waves, SizeIs(2));
    EXPECT_EQ(plan.waves[0].amount, 3);
    EXPECT_FALSE(plan.waves[0].location); // they come out of the headquarters
    EXPECT_EQ(plan.waves[1].type, define::Wave::Type::PrevEnemiesDiedAndProduced);
    // The written text is filled up: the empty field and the "x" have become 0, and the two absent
    // fields at the end are 1 and 0.
    EXPECT_EQ(plan.waves.text(), "1|0|10001=3|0|0|1|0&4|2.5|20002=1|1.5|1,2,3,4|2|40");
}

TEST(StagePlan, NamesTheFlawThatRefusesAFight)
{
    // Starts from a section that is accepted and lets the caller spoil one thing, so a message can
    // be traced to that change. Only a Flaw is caught; any other exception fails the test.
    const auto flaw = [](auto&& spoil) -> std::string {
        define::Section section;
        section.section_id = 7;
        section.hqInfo = section.enemyHqInfo = "0|camp|0,0,9,9|10|15";
        section.heroBirthPosition = "0,0,9,9";
        spoil(section);
        try {
            define::StagePlan::read(section);
            return "";
        } catch (const define::Flaw& error) {
            return error.what();
        }
    };
    EXPECT_EQ(flaw([](auto&) {}), ""); // players fight players without any waves
    EXPECT_EQ(flaw([](auto& section) { section.hqInfo = "0|camp|0,0,9,9|10"; }),
              R"(section "7", column "hqInfo": "0|camp|0,0,9,9|10" is no headquarters)");
    // Common number parsers accept "nan", so its refusal needs a case of its own.
    EXPECT_THAT(flaw([](auto& section) { section.heroBirthPosition = "0,0,nan,9"; }),
                HasSubstr(R"("nan" is not a number)"));
    // One flaw each: no amount, an amount of 0, an unknown type 5, a location of two numbers, a
    // negative width, and nothing at all.
    for (const char* wave : {"1|0|10001|0|0", "1|0|10001=0|0|0", "5|0|10001=1|0|0",
                             "1|0|10001=1|0|1,2", "1|0|10001=1|0|1,2,-3,4", ""})
        EXPECT_THAT(flaw([&](auto& section) {
                        // The bad wave stands behind a good one, so the message has to count the
                        // waves and name "2".
                        section.enemySetting = std::string("1|0|10001=1|0|0&") + wave;
                    }),
                    HasSubstr(R"(column "enemySetting", wave "2")"))
            << wave;
}
