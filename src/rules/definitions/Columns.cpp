/*
 * Turns single JSON values into numbers, texts and lists for the column reader, and numbers back
 * into JSON. What doesn't fit throws a Flaw without a place, which the callers add.
 */
#include "rules/definitions/Columns.hpp"

#include <fmt/format.h>

#include <charconv>
#include <cmath>

namespace define {

double readNumber(const Json& json)
{
    if (json.is_number()) return json.get<double>();
    if (json.is_boolean()) return json.get<bool>();
    if (!json.is_string()) throw Flaw("not a number");
    const auto& text = json.get_ref<const std::string&>();
    double number = 0;
    const char* end = text.data() + text.size();
    const auto [rest, error] = std::from_chars(text.data(), end, number);
    // Parsing stops at the first character that doesn't belong, so "12a" ends short of the end.
    // The last test refuses "inf" and "nan", which from_chars accepts.
    if (error != std::errc() || rest != end || !std::isfinite(number))
        throw Flaw(fmt::format("\"{}\" is not a number", text));
    return number;
}

int readWhole(const Json& json)
{
    const double number = readNumber(json);
    // The range is checked first because casting a double beyond int is undefined. 3e9 becomes 0
    // and 2.5 becomes 2; both then differ from the number and throw.
    const int whole = std::abs(number) <= 2147483647.0 ? int(number) : 0;
    if (whole != number) throw Flaw(fmt::format("{} is not a whole number of 32 bits", number));
    return whole;
}

std::string readText(const Json& json)
{
    if (json.is_string()) return json.get<std::string>();
    if (json.is_number()) return json.dump();
    throw Flaw("not a text");
}

std::vector<Json> splitList(const Json& json)
{
    std::vector<Json> entries;
    const std::string text = readText(json);
    // Running up to and including the size keeps an empty last entry: "a," gives "a" and "".
    for (std::size_t from = 0; from <= text.size();) {
        const std::size_t comma = std::min(text.find(',', from), text.size());
        entries.push_back(text.substr(from, comma - from));
        from = comma + 1;
    }
    return entries;
}

Json numberJson(double number)
{
    if (number == std::trunc(number) && std::abs(number) < 1e15) return std::int64_t(number);
    return number;
}

std::string spell(double number)
{
    return numberJson(number).dump();
}

} // namespace define
