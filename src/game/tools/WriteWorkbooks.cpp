/*
 * Turns the game's loaded definitions back into workbooks for cards, skills and sections. For each
 * file, writeWorkbooks() makes a new Workbook, has one of the functions above it fill the last
 * sheet, and saves it. They share one layout: titles in the row before nameRow, field names in
 * nameRow and the data from firstRow on, placed by the column tables. Cards pass through a Record
 * first, as their fields are gathered from several sources; skills and sections go straight from
 * JSON to cells.
 */
#include "game/tools/WriteWorkbooks.hpp"

#include "game/player/GameData.hpp"
#include "game/tools/Columns.hpp"
#include "rules/definitions/Columns.hpp"

#include <fmt/format.h>

#include <functional>

using define::Json;

static Cell cellOf(const Json& json)
{
    if (define::isAbsent(json)) return {};
    if (json.is_number()) return json.get<double>();
    if (json.is_string()) return json.get<std::string>();
    // What is left, such as a list, an object or a boolean, is written as JSON text. Empty lists
    // and objects leave the cell empty.
    return json.empty() ? Cell{} : Cell{json.dump()};
}

static Cell numberOrText(const std::string& id)
{
    // With an empty cell as the one before, typed() makes a number of whatever reads as one: "101"
    // becomes 101, "a1" stays a text and "" gives an empty cell.
    return typed(id, {});
}

static void writeSkills(Record& record, const char* field, const std::vector<std::string>& skills)
{
    // The fields count from 1: three entries for "skill" fill skill1, skill2 and skill3.
    for (std::size_t i = 0; i < skills.size(); ++i)
        record[fmt::format("{}{}", field, i + 1)] = numberOrText(skills[i]);
}

static Record recordOf(const define::Card& card)
{
    // A Cell knows only double for numbers, hence the conversions.
    Record record{
        {"card_name", card.card_name},
        {"hero_ID", double(define::Card::id(card.star, card.card_type))},
        {"head_icon", numberOrText(card.name_icon)},
        {"carrer", double(card.role_type)},
        {"monster_carrer", double(card.role_type)},
        {"star", double(card.star)},
        {"attack", numberOrText(card.normal_attack)},
        {"shuoming", card.description},
    };
    if (card.model_icon) record["model_icon"] = double(*card.model_icon);
    if (card.extra_monster && card.extra_monster->mst_lv)
        record["level"] = double(*card.extra_monster->mst_lv);
    writeSkills(record, "skill", card.active_skills);
    writeSkills(record, "autoskill", card.auto_skills);
    writeSkills(record, "beidongskill", card.passive_skills);
    // The remaining columns name the field of the definition that they come from, and an empty
    // name means there is none. These come last, so they replace a value set above under the same
    // field.
    const Json row = define::write(card);
    for (const CardColumn& column : cardColumns())
        if (*column.definition && row.contains(column.definition))
            record[column.field] = numberOrText(define::readText(row[column.definition]));
    return record;
}

static void writeCards(Sheet& sheet, const GameData& data, CardKind kind)
{
    // in() gives the column's number for this kind of card, and 0 if it has no place there, so it
    // serves as both test and position.
    for (const CardColumn& column : cardColumns()) {
        if (!column.in(kind)) continue;
        sheet.write(nameRow - 1, column.in(kind), column.title);
        sheet.write(nameRow, column.in(kind), column.field);
    }
    int row = firstRow;
    for (const auto& [key, card] : data.cards) {
        // The row moves on only for cards of this kind, so the others leave no gaps.
        if (kindOf(card.card_type) != kind) continue;
        const Record record = recordOf(card);
        for (const CardColumn& column : cardColumns())
            if (const auto cell = record.find(column.field);
                column.in(kind) && cell != record.end())
                sheet.write(row, column.in(kind), cell->second);
        ++row;
    }
}

static void writeTitles(Sheet& sheet, std::span<const Column> columns)
{
    for (const Column& column : columns) {
        sheet.write(nameRow - 1, column.number, column.title);
        sheet.write(nameRow, column.number, column.field);
    }
}

static void writeRow(Sheet& sheet, int number, std::span<const Column> columns, const Json& row)
{
    for (const Column& column : columns)
        if (row.contains(column.field))
            sheet.write(number, column.number, cellOf(row[column.field]));
}

static void writeSkills(Sheet& sheet, const GameData& data)
{
    writeTitles(sheet, skillColumns());
    int number = firstRow;
    // Each level of a skill gets a row of its own, and number runs on from one skill to the next.
    for (const auto& [id, levels] : data.skills)
        for (const auto& [level, skill] : levels) {
            Json row = define::write(skill);
            // Set from the key of the map, so that every level's row carries the id of its skill.
            row["skill_id"] = id;
            writeRow(sheet, number++, skillColumns(), row);
        }
}

static void writeSections(Sheet& sheet, const GameData& data, std::span<const Column> columns)
{
    writeTitles(sheet, columns);
    int number = firstRow;
    // Both section workbooks come from the same definitions; only the columns passed in differ.
    for (const auto& [id, section] : data.sections)
        writeRow(sheet, number++, columns, define::write<define::Section>(section));
}

bool writeWorkbooks(const GameData& data, const std::filesystem::path& folder)
{
    bool good = true;
    const auto write = [&](const std::filesystem::path& path, std::vector<std::string> sheets,
                           const std::function<void(Sheet&)>& fill) {
        // An existing file is reported and left alone, and doesn't count as a failure.
        if (std::filesystem::exists(path)) {
            fmt::print("{} is there already\n", path.string());
            return;
        }
        Workbook book(path, sheets);
        // The data goes to the last sheet. With two pages the first stays empty, and with one it
        // is that one.
        fill(book.sheet(sheets.size() - 1));
        const std::string problem = book.save();
        fmt::print("{}{}\n", path.string(), problem.empty() ? "" : ": " + problem);
        // One failure is remembered, but the workbooks after it are still tried.
        good = good && problem.empty();
    };
    for (const CardKind kind : {CardKind::hero, CardKind::npc, CardKind::monster})
        write(folder / cardWorkbook(kind), {"卡牌"},
              [&](Sheet& sheet) { writeCards(sheet, data, kind); });
    write(folder / skillWorkbook, {"技能"}, [&](Sheet& sheet) { writeSkills(sheet, data); });
    const std::vector<std::string> pages{"章节", "关卡"};
    write(folder / sectionWorkbook, pages,
          [&](Sheet& sheet) { writeSections(sheet, data, sectionColumns()); });
    write(folder / oldSectionWorkbook, pages,
          [&](Sheet& sheet) { writeSections(sheet, data, oldSectionColumns()); });
    return good;
}
