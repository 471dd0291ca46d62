/*
 * Converts dates between text, calendar fields and seconds since 1970. Parsing rests on one strict
 * search, which accepts a text only if all of it was read and the day and time exist.
 */
#include "rules/definitions/Date.hpp"

#include "rules/definitions/Columns.hpp"

#include <fmt/format.h>

#include <chrono>
#include <cstdio>

namespace define {

static std::chrono::year_month_day dayOf(const Date& date)
{
    return std::chrono::year(date.year) / date.month / date.day;
}

std::optional<Date> Date::find(std::string_view text)
{
    Date date;
    int end = 0; // of what could be read
    // Each %n notes how far reading got: after the day, the minute and the second. "2015-01-31 08"
    // stops at 10 of 13 characters, so it is refused below.
    std::sscanf(std::string(text).c_str(), "%4d-%2d-%2d%n %2d:%2d%n:%2d%n", &date.year, &date.month,
                &date.day, &end, &date.hour, &date.minute, &end, &date.second, &end);
    const auto within = [](int part, int all) { return part >= 0 && part < all; };
    const bool exists = dayOf(date).ok() && within(date.hour, 24) && within(date.minute, 60) &&
                        within(date.second, 60);
    if (end == 0 || end != static_cast<int>(text.size()) || !exists) return {};
    return date;
}

Date Date::parse(std::string_view text)
{
    if (const auto date = find(text)) return *date;
    throw Flaw(fmt::format("\"{}\" is no date", text));
}

std::string Date::text() const
{
    const std::string minutes =
        fmt::format("{:04}-{:02}-{:02} {:02}:{:02}", year, month, day, hour, minute);
    return second == 0 ? minutes : minutes + fmt::format(":{:02}", second);
}

std::int64_t Date::at(int zone) const
{
    using namespace std::chrono;
    const auto time = sys_days(dayOf(*this)) + hours(hour) + minutes(minute) + seconds(second);
    // Local clocks run ahead by the zone, so it is taken off: 1970-01-01 08:00 with zone 28800
    // gives 0.
    return seconds(time.time_since_epoch()).count() - zone;
}

} // namespace define
