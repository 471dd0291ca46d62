/*
 * Groups digits for display in three different manners; nothing is kept between calls.
 */
#include "game/pieces/NumberText.hpp"

#include <fmt/format.h>

std::string setStringFormat(std::int64_t number)
{
    if (number < 0) return "";
    if (number == 0) return "0";
    std::string text;
    // Takes groups from the right, padded to three digits: 1234567 puts "567 " and then "234 " in
    // front, leaving 1.
    for (; number >= 1000; number /= 1000) text = fmt::format("{:03} ", number % 1000) + text;
    return fmt::format("{} ", number) + text;
}

std::string addStringSpace(std::string text)
{
    // Going from the end keeps the remaining positions valid: "1234567" gets blanks at 4, then at
    // 1.
    for (int at = static_cast<int>(text.size()) - 3; at > 0; at -= 3)
        text.insert(text.begin() + at, ' ');
    return text;
}

std::string addStringSpace(std::int64_t number)
{
    return addStringSpace(std::to_string(number));
}

std::string getnumformat(std::int64_t number, const std::string& separator)
{
    const std::int64_t units = number % 1000, thousands = number / 1000;
    if (number > 999999)
        return fmt::format("{}{}{:03}{}{:03}", thousands / 1000, separator, thousands % 1000,
                           separator, units);
    if (number > 999) return fmt::format("{}{}{:03}", thousands, separator, units);
    return std::to_string(number);
}
