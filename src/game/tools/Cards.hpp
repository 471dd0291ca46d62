#pragma once

#include "game/tools/Bookshelf.hpp"
#include "game/tools/Columns.hpp"

#include <map>
#include <string>
#include <utility>

inline constexpr CardKind cardKinds[]{CardKind::hero, CardKind::monster, CardKind::npc};

// A card as its workbook has it.
struct CardRow
{
    CardKind kind = CardKind::none;
    int row = 0;
    int star = 0;
    int card_type = 0;
    Record record = {};

    int role() const { return star * 10000 + card_type; }
};
// By kind and the id that the workbook gives.
using CardRows = std::map<std::pair<CardKind, int>, CardRow>;
void readCards(const Sheet& sheet, CardKind kind, CardRows& cards);

// Test battles know what designers have made so far: all cards of the workbooks, and the skills
// that were last saved. If those are older than the game's own they are kept aside, and the answer
// tells the designer.
void useCards(Bookshelf& shelf);
std::string useSavedSkills();
