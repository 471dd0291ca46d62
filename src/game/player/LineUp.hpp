#pragma once

#include <algorithm>
#include <map>
#include <optional>
#include <vector>

// The companions of the main hero: up to four mercenaries, and perhaps a pet.
struct LineUp
{
    std::optional<int> pet_id;
    std::map<int, int> slave_type; // from a mercenary's card type to its place, 1 to 4

    // The mercenaries by their places.
    std::vector<int> inOrder() const
    {
        std::vector<int> types;
        for (const auto& [type, place] : slave_type) types.push_back(type);
        std::ranges::stable_sort(types, {}, [this](int type) { return slave_type.at(type); });
        return types;
    }

    friend bool operator==(const LineUp&, const LineUp&) = default;
};
