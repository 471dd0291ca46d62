#include "engine/Clock.hpp"

#include <chrono>
#include <ctime>

namespace engine {

void Clock::nextFrame()
{
    const double time = steady();
    frame_ = last_ < 0 ? 0 : time - last_;
    last_ = time;
    played_ += frame_;
}

Date Clock::date(std::int64_t seconds)
{
    const std::time_t time = seconds;
    std::tm parts{};
    localtime_r(&time, &parts);
    return {parts.tm_year + 1900, parts.tm_mon + 1, parts.tm_mday, parts.tm_hour,
            parts.tm_min,         parts.tm_sec,     parts.tm_wday};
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

template <class Clock>
static double secondsOn()
{
    return std::chrono::duration<double>(Clock::now().time_since_epoch()).count();
}

double SystemClock::now() const
{
    return secondsOn<std::chrono::system_clock>();
}
double SystemClock::steady() const
{
    return secondsOn<std::chrono::steady_clock>();
}

} // namespace engine
