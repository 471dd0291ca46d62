#pragma once

#include "rehearsal/Monkey.hpp"

#include <chrono>
#include <map>
#include <string>

// How a walk went. What was found that must never be comes after what the monkey did last, and
// before the way to see it again.
struct Report
{
    std::string found;
    std::map<std::string, int> steps; // by the scene they were taken on
};

// Lets a monkey play in a process of its own, since it may crash, hang or leak. It hangs when it
// has told nothing for so long.
Report letPlay(const Monkey::Walk& walk,
               std::chrono::seconds longestSilence = std::chrono::minutes(2));

// Lets one monkey after the other play, each with the next seed, until all steps are taken (0 for
// no end) or something is found. Returns whether nothing was.
bool findsNothing(std::uint32_t seed, int steps, const std::string& screen);
