/*
 * Turns the text columns of a section into a StagePlan. The text is cut at ever finer separators:
 * & between waves, | between fields, = within the monsters and commas within rectangles. A wrong
 * number of parts throws, and read() puts the section's id in front of the message.
 */
#include "game/battle/StagePlan.hpp"

#include "engine/Guard.hpp"
#include "game/common/Utils.hpp"
#include "rules/definitions/Section.hpp"

#include <fmt/format.h>

#include <cstdlib>

using engine::Error;

// Text that doesn't start with a number counts as 0, and what follows a number is ignored: "12x"
// gives 12.
static double number(const std::string& text)
{
    return std::strtod(text.c_str(), nullptr);
}

static engine::Rect readRect(const std::string& text)
{
    const auto parts = split(text, ",");
    if (parts.size() != 4) throw Error(fmt::format("'{}' is no rectangle", text));
    const auto part = [&parts](std::size_t i) { return static_cast<float>(number(parts[i])); };
    return {part(0), part(1), part(2), part(3)};
}

// Of the five fields, which must all be there, only the third and the fifth are used.
static HeadquartersPlan readHeadquarters(const std::string& text)
{
    const auto parts = split(text, "|");
    if (parts.size() != 5) throw Error(fmt::format("'{}' is no headquarters", text));
    return {readRect(parts[2]), static_cast<int>(number(parts[4]))};
}

// The last two fields are optional. "1|2.5|301=4|3|0" is type 1 with delay 2.5, four of monster
// 301 at interval 3, no location, line index 1 and position 0.
static Wave readWave(const std::string& text)
{
    const auto parts = split(text, "|");
    const auto monsters = parts.size() < 5 ? parts : split(parts[2], "=");
    if (parts.size() < 5 || monsters.size() != 2) throw Error(fmt::format("'{}' is no wave", text));
    const auto field = [&parts](std::size_t i, int otherwise) {
        return i < parts.size() ? static_cast<int>(number(parts[i])) : otherwise;
    };
    Wave wave{.type = static_cast<Wave::Type>(field(0, 1)),
              .delay = number(parts[1]),
              .monster_id = static_cast<int>(number(monsters[0])),
              .amount = static_cast<int>(number(monsters[1])),
              .interval = number(parts[3]),
              .location = {},
              .enemyLineIndex = field(5, 1),
              .enemyLinePos = field(6, 0)};
    // Only the exact text 0 stands for no location; anything else has to be a rectangle.
    if (parts[4] != "0") wave.location = readRect(parts[4]);
    return wave;
}

StagePlan StagePlan::read(const define::Section& section)
{
    try {
        StagePlan plan{readHeadquarters(section.hqInfo),
                       readHeadquarters(section.enemyHqInfo),
                       readRect(section.heroBirthPosition),
                       {}};
        for (const std::string& wave : split(section.enemySetting, "&"))
            plan.waves.push_back(readWave(wave));
        return plan;
    } catch (const std::exception& flaw) {
        throw Error(fmt::format("section {}: {}", section.section_id, flaw.what()));
    }
}
