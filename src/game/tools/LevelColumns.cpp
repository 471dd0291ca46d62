/*
 * Tells the two level editors apart and turns the packed texts of a section's row into parts and
 * back. Waves are divided by & and parts by |. Defaults stand in where a text is too short, so
 * callers can use the fixed places of a headquarters or a wave without checking lengths.
 */
#include "game/tools/LevelColumns.hpp"

#include <fmt/format.h>
#include <fmt/ranges.h>

#include <algorithm>

const LevelEditorKind& levelEditor(bool old)
{
    static const LevelEditorKind kinds[]{
        {"MapEditor", false, sectionWorkbook, sectionColumns(), "tmx_id", 4, 5,
         "61001,1|61004,1|61005,1|61014,1"},
        {"RoleEditor", true, oldSectionWorkbook, oldSectionColumns(), "map", 3, 2, "10004"},
    };
    return kinds[old ? 1 : 0];
}

// Empty parts count: "a|" gives two and an empty text gives one, so the result has a front in any
// case.
std::vector<std::string> split(std::string_view text, char at)
{
    std::vector<std::string> parts;
    for (std::size_t from = 0; from <= text.size();) {
        const std::size_t end = std::min(text.find(at, from), text.size());
        parts.emplace_back(text.substr(from, end - from));
        from = end + 1;
    }
    return parts;
}

std::string join(const std::vector<std::string>& parts, std::string_view with)
{
    return fmt::format("{}", fmt::join(parts, with));
}

HqTexts splitHq(const std::string& text)
{
    HqTexts parts = split(text, '|');
    return parts.size() < 5 ? HqTexts{"0", "未知", "0", "1", "1"} : parts;
}

std::vector<WaveTexts> splitWaves(const std::string& text)
{
    std::vector<WaveTexts> waves;
    if (text.empty()) return waves;
    for (const std::string& one : split(text, '&')) {
        std::vector<std::string> parts = split(one, '|');
        constexpr const char* absent[]{"1", "0", "0=1", "0", "0", "1", "0"};
        for (std::size_t i = parts.size(); i < std::size(absent); ++i)
            parts.emplace_back(absent[i]);
        const std::size_t equals = std::min(parts[2].find('='), parts[2].size());
        const std::string count = equals < parts[2].size() ? parts[2].substr(equals + 1) : "1";
        waves.push_back({parts[0], parts[1], parts[2].substr(0, equals), count, parts[3], parts[4],
                         parts[5], parts[6]});
    }
    return waves;
}

std::string joinWaves(const std::vector<WaveTexts>& waves)
{
    std::vector<std::string> texts;
    // Eight parts become seven, as id and count share one. An id stored without a count comes back
    // as "61001=1".
    for (const auto& [type, delay, id, count, interval, pos, line, linePos] : waves)
        texts.push_back(join({type, delay, id + "=" + count, interval, pos, line, linePos}, "|"));
    return join(texts, "&");
}
