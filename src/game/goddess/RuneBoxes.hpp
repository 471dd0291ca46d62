#pragma once

#include "game/goddess/GoddessBox.hpp"
#include "game/goddess/Runes.hpp"

// Buys the pieces that a rune's next level still lacks.
class UIRuneAuto : public GoddessBox
{
public:
    explicit UIRuneAuto(const RunePlace& rune);
};

// Raises a rune by a level for coins, once all its pieces are there.
class UIRuneUpgrade : public GoddessBox
{
public:
    explicit UIRuneUpgrade(const RunePlace& rune);
};

// Shows what a rune falls into before it does.
class UIRuneResolve : public GoddessBox
{
public:
    explicit UIRuneResolve(const RunePlace& rune);
};
