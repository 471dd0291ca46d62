/*
 * Reads and writes the short texts in which tables keep ranges, reaches and amounts. Each text()
 * picks the shortest form that parse understands: one number where both ends follow from it, two
 * otherwise.
 */
#include "rules/definitions/Values.hpp"

#include "rules/definitions/Columns.hpp"

#include <fmt/format.h>

namespace define {

static double number(std::string_view text)
{
    return readNumber(Json(std::string(text)));
}

static int whole(std::string_view text)
{
    return readWhole(Json(std::string(text)));
}

Range Range::parse(std::string_view text)
{
    const std::size_t bar = text.find('|');
    if (bar == text.npos) return number(text);
    return {number(text.substr(0, bar)), number(text.substr(bar + 1))};
}

std::string Range::text() const
{
    // A value left out stays distinct from a given 0.
    if (!given_) return "";
    return low_ == high_ ? spell(low_) : fmt::format("{}|{}", spell(low_), spell(high_));
}

Reach Reach::parse(std::string_view text)
{
    const std::size_t comma = text.find(',');
    // A lone number reaches both ways: "3" becomes -3 to 3, and text() shortens that to "3" again.
    if (comma == text.npos) return {-number(text), number(text)};
    return {number(text.substr(0, comma)), number(text.substr(comma + 1))};
}

std::string Reach::text() const
{
    return from == -to ? spell(to) : fmt::format("{},{}", spell(from), spell(to));
}

Amounts Amounts::parse(std::string_view text)
{
    Amounts amounts;
    while (!text.empty()) {
        const std::string_view entry = text.substr(0, text.find('&'));
        // Takes the separator along, except after the last entry, which has none. In "7|2&8|1"
        // four characters go first, then the remaining three. A closing "&" is accepted, an empty
        // entry before another is not.
        text.remove_prefix(std::min(entry.size() + 1, text.size()));
        const std::size_t bar = entry.find('|');
        if (bar == entry.npos) throw Flaw(fmt::format("\"{}\" lacks its number", entry));
        amounts.push_back({whole(entry.substr(0, bar)), whole(entry.substr(bar + 1))});
    }
    return amounts;
}

std::string Amounts::text() const
{
    std::string text;
    for (const auto& [id, num] : *this)
        text += fmt::format("{}{}|{}", text.empty() ? "" : "&", id, num);
    return text;
}

} // namespace define
