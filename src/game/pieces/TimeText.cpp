/*
 * Builds the longer forms from the shorter: days fall back to hours, and hours leave the rest
 * below an hour to minutes.
 */
#include "game/pieces/TimeText.hpp"

#include <fmt/format.h>

#include <algorithm>
#include <cmath>

static constexpr std::int64_t day = 24 * 60 * 60;

std::string fightText(double seconds)
{
    // Rounds up before choosing the form: 0.2 shows as 00: 1, and 59.5 as 01:00.
    const auto left = static_cast<std::int64_t>(std::ceil(seconds));
    return left < 60 ? fmt::format("00:{:2}", std::max<std::int64_t>(left, 0)) : minutesText(left);
}

std::string minutesText(std::int64_t seconds)
{
    seconds = std::max<std::int64_t>(seconds, 0);
    return fmt::format("{:02}:{:02}", seconds / 60, seconds % 60);
}

std::string hoursText(std::int64_t seconds)
{
    seconds = std::max<std::int64_t>(seconds, 0);
    return fmt::format("{:02}:{}", seconds / 3600, minutesText(seconds % 3600));
}

std::string daysText(std::int64_t seconds)
{
    // The rest of a day is dropped: 90000 seconds are 1天.
    return seconds < day ? hoursText(seconds) : fmt::format("{}天", seconds / day);
}
