#pragma once

#include "game/tools/Columns.hpp"

#include <array>
#include <string>
#include <vector>

// What the two level editors differ in. The older one knows less of a section, and lets the
// designer press the hero's skills in a single fight where the newer one plays whole series.
struct LevelEditorKind
{
    const char* scene;
    bool old;
    const char* workbook; // the cards' lie beside the newer editor's
    std::span<const Column> columns;
    const char* mapField; // names the tile map
    int produceTypes;     // that a wave has boxes for
    int enemyLines;
    const char* slaves; // who goes along at first
};
const LevelEditorKind& levelEditor(bool old);

// --- The packed texts of a section's row, as its controls show them

// model, name, pos, icons, hp
using HqTexts = std::vector<std::string>;
HqTexts splitHq(const std::string& text);

// type, delay, id, count, interval, pos, enemyLineIndex, enemyLinePos
using WaveTexts = std::array<std::string, 8>;
std::vector<WaveTexts> splitWaves(const std::string& text);
std::string joinWaves(const std::vector<WaveTexts>& waves);

std::vector<std::string> split(std::string_view text, char at);
std::string join(const std::vector<std::string>& parts, std::string_view with);
