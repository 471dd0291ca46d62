/*
 * Measures frames on a steady clock and converts between seconds and calendar dates through the C
 * library. Frame lengths add up to the time played.
 */
#include "engine/Clock.hpp"

#include <ctime>

namespace engine {

void Clock::nextFrame()
{
    const double time = steady();
    // A negative last_ means that no frame has been measured, so the first has length 0.
    frame_ = last_ < 0 ? 0 : time - last_;
    last_ = time;
    played_ += frame_;
}

static Date dateOf(const std::tm& parts)
{
    return {parts.tm_year + 1900, parts.tm_mon + 1, parts.tm_mday, parts.tm_hour,
            parts.tm_min,         parts.tm_sec,     parts.tm_wday};
}

Date Clock::date(std::int64_t seconds)
{
    const std::time_t time = seconds;
    std::tm parts{};
    return dateOf(*localtime_r(&time, &parts));
}

std::int64_t Clock::time(const Date& date)
{
    std::tm parts{};
    parts.tm_year = date.year - 1900;
    parts.tm_mon = date.month - 1;
    parts.tm_mday = date.day;
    parts.tm_hour = date.hour;
    parts.tm_min = date.minute;
    parts.tm_sec = date.second;
    // Lets the library find out whether summer time applies on that day.
    parts.tm_isdst = -1;
    return std::mktime(&parts);
}

Date Clock::date(std::int64_t seconds, int zone)
{
    // Shifted first, then read as universal time: second 0 in zone 3600 gives one o'clock.
    const std::time_t time = seconds + zone;
    std::tm parts{};
    return dateOf(*gmtime_r(&time, &parts));
}

static double secondsOn(clockid_t clock)
{
    std::timespec time{};
    ::clock_gettime(clock, &time);
    return static_cast<double>(time.tv_sec) + static_cast<double>(time.tv_nsec) / 1e9;
}

// What the device's clock said when the game began, and what has passed since, standby included.
// Whoever sets it right meanwhile ends no fight and no countdown.
double SystemClock::now() const
{
    static const double start = secondsOn(CLOCK_REALTIME) - secondsOn(CLOCK_BOOTTIME);
    return start + secondsOn(CLOCK_BOOTTIME);
}
double SystemClock::steady() const
{
    // On Linux this clock stands still in standby, unlike the one used for now().
    return secondsOn(CLOCK_MONOTONIC);
}

} // namespace engine
