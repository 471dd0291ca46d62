#pragma once

#include "game/tools/Workbook.hpp"

#include <map>
#include <span>
#include <string>
#include <string_view>

// Where things stand in the designers' workbooks. In all of them the third row names the fields,
// and the data begin below it.
inline constexpr int nameRow = 3;
inline constexpr int firstRow = 4;

// A row, by the names of its fields. Empty cells are absent.
using Record = std::map<std::string, Cell, std::less<>>;
std::string text(const Record& record, std::string_view field);

// --- Cards

enum class CardKind
{
    hero,
    npc, // mercenaries
    monster,
    none
};
CardKind kindOf(int card_type);

struct CardColumn
{
    const char* field;
    const char* title;
    const char* hero; // the columns' letters; empty where the workbook has none
    const char* npc;
    const char* monster;
    const char* definition = ""; // the column of the game's definition that it feeds

    int in(CardKind kind) const;
};
std::span<const CardColumn> cardColumns();

// The workbook of each kind.
const char* cardWorkbook(CardKind kind);
inline constexpr const char* skillWorkbook = "技能 define_skill.xlsx";
inline constexpr const char* sectionWorkbook = "关卡 define_chapter.xlsx";
inline constexpr const char* oldSectionWorkbook = "old/关卡 define_chapter.xlsx";

struct Column
{
    int number;
    const char* field;
    const char* title;
};
std::span<const Column> skillColumns();

// --- Sections. The two level editors have their columns in different places.
std::span<const Column> sectionColumns();
std::span<const Column> oldSectionColumns();
