#pragma once

#include <cstdlib>
#include <ctime>
#include <string>

// Somewhere else for a while, as in "CET-1CEST,M3.5.0,M10.5.0/3": whoever looks at a clock
// meanwhile reads what it says there. An empty zone changes nothing.
class Zone
{
public:
    explicit Zone(const std::string& there) : moved_(!there.empty())
    {
        if (!moved_) return;
        if (const char* const zone = std::getenv("TZ")) here_ = zone;
        ::setenv("TZ", there.c_str(), 1);
        ::tzset();
    }
    ~Zone()
    {
        if (!moved_) return;
        here_.empty() ? ::unsetenv("TZ") : ::setenv("TZ", here_.c_str(), 1);
        ::tzset();
    }
    Zone(const Zone&) = delete;

private:
    bool moved_;
    std::string here_;
};
