#pragma once

#include <compare>
#include <cstdint>
#include <optional>
#include <string>
#include <string_view>

namespace define {

// A day of the game's calendar, "2015-3-1", or a time on it, "2015-01-31 08:00" with or without the
// second. The calendar is that of the place where the server stands.
struct Date
{
    int year = 1970;
    int month = 1;
    int day = 1;
    int hour = 0;
    int minute = 0;
    int second = 0;

    // Nothing if there is no such date.
    static std::optional<Date> find(std::string_view text);
    static Date parse(std::string_view text);
    std::string text() const;

    // Its moment in seconds since 1970, where clocks are so many seconds ahead of universal time.
    std::int64_t at(int zone) const;

    friend auto operator<=>(const Date&, const Date&) = default;
};

} // namespace define
