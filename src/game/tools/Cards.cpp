/*
 * Brings what designers have made into the game's loaded definitions before a test battle. Cards
 * go from the workbooks through readCards into a map and from there, column by column, into
 * app.GameData; skills come from the JSON that was last saved. Both change rows that the game
 * already has and add none, so app.GameData must be filled first.
 */
#include "game/tools/Cards.hpp"

#include "engine/Loop.hpp"
#include "game/App.hpp"
#include "game/player/GameData.hpp"
#include "game/tools/Edit.hpp"

#include <fmt/chrono.h>

using namespace engine;
namespace fs = std::filesystem;

void readCards(const Sheet& sheet, CardKind kind, CardRows& cards)
{
    constexpr int idColumn = 2;
    // The first row without an id ends the data, so rows below a gap aren't read.
    for (int row = firstRow; !textOf(sheet.read(row, idColumn)).empty(); ++row) {
        CardRow card{.kind = kind, .row = row};
        for (const CardColumn& column : cardColumns()) {
            if (!column.in(kind)) continue;
            Cell cell = sheet.read(row, column.in(kind));
            if (cell != Cell{}) card.record[column.field] = std::move(cell);
        }
        const int id = wholeNumber(text(card.record, "hero_ID")).value_or(0);
        card.star = wholeNumber(text(card.record, "star")).value_or(0);
        // Either way the star comes off the id: hero 30012 with star 3 gives 12, monster 32001
        // gives 2001.
        card.card_type = kind == CardKind::hero ? id - card.star * 10000 : id % 10000;
        cards[{kind, id}] = std::move(card); // of two with one id the lower counts
    }
}

void useCards(Bookshelf& shelf)
{
    CardRows cards;
    for (const CardKind kind : cardKinds) {
        std::string problem; // the card editor tells it
        Workbook* const book = shelf.open(cardWorkbook(kind), problem);
        if (book && book->sheetCount() > 0) readCards(book->sheet(0), kind, cards);
    }
    for (const auto& [key, card] : cards)
        if (define::Card* const row = app.GameData->cards.find(card.role()))
            for (const CardColumn& column : cardColumns())
                if (*column.definition)
                    setColumn(*row, column.definition, text(card.record, column.field));
}

std::string useSavedSkills()
{
    const std::string name = "defineSkillNew.json";
    const fs::path file = loop().files.writable() / name;
    const auto written = loop().files.readWritten(name);
    if (!written) return "";
    std::error_code none;
    const auto saved = fs::last_write_time(file, none);
    // A time that can't be read comes back as the earliest there is, so without a defineSkill.json
    // the saved skills are used.
    if (saved < fs::last_write_time(loop().files.locate("defineSkill.json"), none)) {
        const auto when = std::chrono::file_clock::to_sys(saved);
        const std::string kept =
            fmt::format("defineSkillNew-{:%Y%m%d-%H%M%S}.json",
                        std::chrono::time_point_cast<std::chrono::seconds>(when));
        fs::rename(file, file.parent_path() / kept, none);
        return "游戏的技能比上次保存的新，旧的留在 " + kept;
    }
    try {
        define::Table<define::Skill> rows;
        define::read(define::Json::parse(*written), rows);
        // All rows are parsed before the first one is changed, so a flaw in the file leaves the
        // game's skills as they were. A key such as "12,3" is looked up as "12", then "3".
        for (auto& [key, row] : rows) {
            const std::size_t comma = key.find(',');
            auto* const levels = app.GameData->skills.find(key.substr(0, comma));
            define::Skill* const known = levels ? levels->find(key.substr(comma + 1)) : nullptr;
            if (known) *known = std::move(row);
        }
    } catch (const std::exception& error) { // no JSON, or a flaw in it
        fmt::print("{}: {}\n", name, error.what());
        loop().files.setAside(name);
        return name + " 读不懂，技能用游戏自己的";
    }
    return "";
}
