/*
 * Picks the music file of a stage. A fixed table of section ids is searched first; a stage that
 * isn't in it falls back on its draw type, and ordinary ones share four battlefield pieces by id.
 */
#include "game/battle/Stage.hpp"

#include <fmt/format.h>

#include <algorithm>
#include <map>
#include <vector>

// Which stage is fought to which music.
static const std::map<const char*, std::vector<int>>& scores()
{
    // The keys are compared as pointers, so the table has no alphabetical order. An id belongs in
    // one list only, or its music would depend on that order.
    static const std::map<const char*, std::vector<int>> all{
        {"gudai_zhanchang1", {10102, 10107, 10112, 10117, 20201, 20206}},
        {"gudai_zhanchang2", {10106, 10110, 10114, 10118, 20202, 20203, 20204, 99999}},
        {"gudai_zhanchang3", {10104, 10108, 10113, 20205}},
        {"gudai_zhanchang4", {10101, 10105, 10111, 10115}},
        {"gudai_bonus", {10103, 20207}},
        {"gudai_bonus-2", {10109}},
        {"gudai_bonus-3", {10116}},
        {"gudai_boss", {10119}},
        {"xiandai_zhanchang1",
         {10301, 10303, 10306, 10308, 10310, 10313, 10315, 10317, 10319, 10322}},
        {"xiandai_zhanchang3", {10302, 10304, 10307, 10309, 10312, 10314, 10318, 10320}},
        {"xiandai_bonus", {10305, 10311, 10316, 10321}},
    };
    return all;
}

std::string Stage::music() const
{
    const auto file = [](const std::string& name) { return "audio/battle_" + name + ".mp3"; };
    for (const auto& [name, stages] : scores())
        if (std::ranges::count(stages, _section.getID())) return file(name);
    switch (_section.getDrawType()) {
    case Consts::StageDrawType::BONUS: return file("gudai_bonus");
    case Consts::StageDrawType::BOSS: return file("gudai_boss");
    // The remainder plus one runs from 1 to 4: 10203 % 4 is 3, hence
    // audio/battle_gudai_zhanchang4.mp3.
    default: return file(fmt::format("gudai_zhanchang{}", _section.getID() % 4 + 1));
    }
}
