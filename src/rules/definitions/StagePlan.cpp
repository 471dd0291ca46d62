/*
 * Turns the packed texts of a section's row into a stage's plan, and writes most of them back.
 * StagePlan::read hands each text to the parser of its type, which cuts it at its own separator:
 * "&" between waves or dialog lines, "|" between fields, "=" between monster and amount, ","
 * within a rectangle. As these differ by depth, an inner value survives the outer cut whole. A
 * text with the wrong number of parts is thrown as a Flaw.
 */
#include "rules/definitions/StagePlan.hpp"

#include "rules/definitions/Columns.hpp"
#include "rules/definitions/Section.hpp"

#include <fmt/format.h>

#include <algorithm>

namespace define {

// An empty text has no parts.
static std::vector<std::string> split(std::string_view text, char separator)
{
    // Empty parts count, so positions stay fixed: "a||b" gives three parts and "a|" gives two. For
    // the latter the loop has to run once more with from equal to the size, hence the <=.
    std::vector<std::string> parts;
    if (text.empty()) return parts;
    for (std::size_t from = 0; from <= text.size();) {
        const std::size_t end = std::min(text.find(separator, from), text.size());
        parts.emplace_back(text.substr(from, end - from));
        from = end + 1;
    }
    return parts;
}

// Whatever isn't a number means at once.
static double seconds(const std::string& text)
{
    // A negative number is raised to 0 as well.
    try {
        return std::max(0.0, readNumber(text));
    } catch (const Flaw&) {
        return 0;
    }
}

Area Area::parse(std::string_view text)
{
    const auto parts = split(text, ',');
    if (parts.size() != 4) throw Flaw(fmt::format("\"{}\" is no rectangle", text));
    const auto side = [&parts](std::size_t i) { return static_cast<float>(readNumber(parts[i])); };
    const Area area{side(0), side(1), side(2), side(3)};
    // The corner may be negative, the sides may not.
    if (area.width < 0 || area.height < 0)
        throw Flaw(fmt::format("the rectangle \"{}\" has no size", text));
    return area;
}

std::string Area::text() const
{
    return fmt::format("{},{},{},{}", spell(x), spell(y), spell(width), spell(height));
}

Headquarters Headquarters::parse(std::string_view text)
{
    const auto parts = split(text, '|');
    if (parts.size() != 5) throw Flaw(fmt::format("\"{}\" is no headquarters", text));
    return {parts[0], parts[1], Area::parse(parts[2]), readWhole(parts[3]), readWhole(parts[4])};
}

std::string Headquarters::text() const
{
    return fmt::format("{}|{}|{}|{}|{}", model, name, location.text(), icons, hp);
}

Wave Wave::parse(std::string_view text)
{
    const auto parts = split(text, '|');
    // With too few fields there may be no parts[2] to cut, so parts itself stands in until the
    // next check throws.
    const auto monsters = parts.size() < 5 ? parts : split(parts[2], '=');
    if (parts.size() < 5 || monsters.size() != 2)
        throw Flaw(fmt::format("\"{}\" is no wave", text));
    const int type = readWhole(parts[0]);
    // The cast comes before the range check; that is harmless, as the enum's underlying int can
    // hold the number, and a wrong one throws before the wave is returned. Line and corner may be
    // left out: "1|0|45=3|2|0" gets 1 and 0 for them, and text() then writes all seven fields.
    Wave wave{.type = Type(type),
              .delay = seconds(parts[1]),
              .monster_id = readWhole(monsters[0]),
              .amount = readWhole(monsters[1]),
              .interval = seconds(parts[3]),
              .location = {},
              .enemyLineIndex = parts.size() > 5 ? readWhole(parts[5]) : 1,
              .enemyLinePos = parts.size() > 6 ? readWhole(parts[6]) : 0};
    if (type < 1 || type > 4) throw Flaw(fmt::format("no wave begins by rule {}", type));
    if (wave.amount < 1) throw Flaw(fmt::format("the wave \"{}\" is empty", text));
    // "0" leaves the location unset, and text() writes an unset one as "0" again.
    if (parts[4] != "0") wave.location = Area::parse(parts[4]);
    return wave;
}

std::string Wave::text() const
{
    return fmt::format("{}|{}|{}={}|{}|{}|{}|{}", int(type), spell(delay), monster_id, amount,
                       spell(interval), location ? location->text() : "0", enemyLineIndex,
                       enemyLinePos);
}

Waves Waves::parse(std::string_view text)
{
    Waves waves;
    // A wave is counted from 1, by those already read. The call is qualified because a bare at
    // would find the vector's own member here.
    for (const std::string& wave : split(text, '&'))
        define::at("wave", std::to_string(waves.size() + 1),
                   [&] { waves.push_back(Wave::parse(wave)); });
    return waves;
}

std::string Waves::text() const
{
    std::string text;
    for (const Wave& wave : *this) text += (text.empty() ? "" : "&") + wave.text();
    return text;
}

DialogLine DialogLine::parse(std::string_view text)
{
    const auto parts = split(text, '|');
    // Two characters are the least, since the outer two are cut off below; a bare pair of quotes
    // gives an empty speech. A speech can't contain "|" or "&", which would split it.
    if (parts.size() != 4 || parts[3].size() < 2)
        throw Flaw(fmt::format("\"{}\" is no line of a dialog", text));
    const std::string& quoted = parts[3];
    return {readWhole(parts[0]), readWhole(parts[1]), parts[2],
            quoted.substr(1, quoted.size() - 2)};
}

Dialog Dialog::parse(std::string_view text)
{
    Dialog dialog;
    for (const std::string& line : split(text, '&')) dialog.push_back(DialogLine::parse(line));
    return dialog;
}

Dialog Dialog::spoken(bool afterVictory) const
{
    Dialog lines;
    // Both sides are bools: true picks the lines marked 3, false all the rest. Their order is
    // kept.
    for (const DialogLine& line : *this)
        if ((line.dialog_env == DialogLine::afterVictory) == afterVictory) lines.push_back(line);
    return lines;
}

StagePlan StagePlan::read(const Section& section)
{
    StagePlan plan;
    const auto column = [](const char* name, const std::string& text, auto& value) {
        // In here value is a reference, which has to be stripped from its type before parse can be
        // named.
        at("column", name, [&] { value = std::decay_t<decltype(value)>::parse(text); });
    };
    at("section", std::to_string(section.section_id), [&] {
        // An empty text throws for the headquarters and the birthplace, but gives no waves or no
        // dialog for the last two.
        column("hqInfo", section.hqInfo, plan.hero);
        column("enemyHqInfo", section.enemyHqInfo, plan.enemy);
        column("heroBirthPosition", section.heroBirthPosition, plan.heroBirth);
        column("enemySetting", section.enemySetting, plan.waves);
        column("dialog", section.dialog, plan.dialog);
    });
    return plan;
}

} // namespace define
