#include "engine/Clock.hpp"

#include <chrono>
#include <cmath>
#include <ctime>

namespace engine {

void Clock::nextFrame()
{
    const double time = now();
    // A wall clock that is set back must not run the game backwards.
    frame_ = last_ < 0 ? 0 : std::fmax(0, time - last_);
    last_ = time;
}

Date Clock::date(std::int64_t seconds)
{
    const std::time_t time = seconds;
    std::tm parts{};
    localtime_r(&time, &parts);
    return {parts.tm_year + 1900, parts.tm_mon + 1, parts.tm_mday, parts.tm_hour,
            parts.tm_min,         parts.tm_sec,     parts.tm_wday};
}

std::int64_t Clock::midnight(int year, int month, int day)
{
    std::tm parts{};
    parts.tm_year = year - 1900;
    parts.tm_mon = month - 1;
    parts.tm_mday = day;
    parts.tm_isdst = -1;
    return std::mktime(&parts);
}

int Clock::timeZone() const
{
    const std::time_t time = seconds();
    std::tm parts{};
    localtime_r(&time, &parts);
    return static_cast<int>(parts.tm_gmtoff / 3600);
}

double SystemClock::now() const
{
    const auto time = std::chrono::system_clock::now().time_since_epoch();
    return std::chrono::duration<double>(time).count();
}

} // namespace engine
