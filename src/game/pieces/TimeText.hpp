#pragma once

#include <cstdint>
#include <string>

// Times as screens count them down. What is over shows as nothing but zeros.

// Of a fight, whose last second has to pass before it is gone: 02:05, and 00: 9 for nine.
std::string fightText(double seconds);

std::string minutesText(std::int64_t seconds); // 02:05
std::string hoursText(std::int64_t seconds);   // 01:02:05, and beyond a day 100:00:00
std::string daysText(std::int64_t seconds); // 3天 as long as it is a day at least, then as hours
