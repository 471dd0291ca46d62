#pragma once

#include "game/pieces/CellGrid.hpp"
#include "game/scenes/Screen.hpp"

#include <optional>
#include <string>
#include <vector>

// The runes that nobody wears, the finest first. Opened for a goddess, they are there for her to
// wear; from the bag, to be looked at, raised or taken apart.
class UIGoddessRunes : public Screen
{
public:
    explicit UIGoddessRunes(std::optional<int> goddess = {});

    void updateRunes();
    void show() override;

private:
    void showRune(Widget& cell, const std::string& sid);
    void choose(const std::string& sid);
    void wear(const std::string& sid);

    const std::optional<int> goddess_;
    CellGrid cells_;
    std::vector<std::string> sids_;
};
