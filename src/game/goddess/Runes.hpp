#pragma once

#include "game/player/RuneInfo.hpp"

#include <optional>
#include <string>

namespace define {
struct RuneUpgrade;
}

// A rune in the bag or on a goddess. It is looked up each time: the next reply may replace the
// record, and somebody may have taken the rune elsewhere.
struct RunePlace
{
    std::string sid;
    std::optional<int> goddess = {}; // who wears it

    const RuneInfo* find() const;
};

// What its next level takes, and what it falls into.
const define::RuneUpgrade& stepOf(const RuneInfo& rune);
std::string runeIcon(const RuneInfo& rune);
std::string runeName(const RuneInfo& rune);
