#pragma once

#include "game/player/StarManager.hpp"

#include <optional>
#include <vector>

namespace define {
struct StarUpgrade;
}

// The souls that the player puts in to raise a hero by a star, what chance they give together, and
// what the star costs with them. They stay the player's until the server has taken them.
class PlacedSouls
{
public:
    using Soul = StarManager::Debri;

    // Without a star that can be raised there is no slot either.
    PlacedSouls() = default;
    explicit PlacedSouls(int star);

    int slots() const { return static_cast<int>(slots_.size()); }
    int soul_capcity() const; // how many a slot takes
    const std::optional<Soul>& at(int slot) const;

    // A slot is for one kind of soul. They go to the first that is free, as many as it takes.
    bool full() const;
    bool holds(int item) const;
    void place(const Soul& soul);
    void takeOut(int slot);
    // The best that are left, though none that is above the hero itself.
    void akeyFill();
    // What else the player has, the best first.
    std::vector<Soul> left() const;

    int probability() const; // in percent, and more than a hundred if there are too many
    int cashNum() const;     // diamonds make up for what the souls lack
    int coinNum() const;
    std::vector<ItemInfo> items() const;

private:
    double starUpPercent() const;

    int star_ = 0;
    const define::StarUpgrade* row_ = nullptr;
    std::vector<std::optional<Soul>> slots_;
};
