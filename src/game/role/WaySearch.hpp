#pragma once

#include "engine/TileLayer.hpp"

#include <cstdint>
#include <vector>

// Looks for the shortest way over a grid of tiles, around what is closed and, where that isn't much
// longer, around what costs more. It keeps its memory between searches, of which a battle makes
// some hundred a second.
class WaySearch
{
public:
    using Tile = engine::TileCoord;

    static constexpr std::uint8_t closed = 0;

    WaySearch(int columns, int rows)
        : columns_(columns),
          rows_(rows),
          nodes_(static_cast<std::size_t>(columns * rows))
    {}

    // Whether every tile on the straight way costs no more than open ground.
    bool isStraight(Tile from, Tile to, const std::vector<std::uint8_t>& costs) const;

    // The tiles after `from` up to `to`, or none if there is no way. `costs` has one for each tile,
    // row by row.
    std::vector<Tile> find(Tile from, Tile to, const std::vector<std::uint8_t>& costs);

    // So many tiles lie on the straight way, the first one apart.
    static int steps(Tile from, Tile to);

private:
    struct Node
    {
        unsigned search = 0; // the one that this was found in
        int cost = 0;
        int parent = -1;
        bool done = false;
    };
    struct Open
    {
        int score;
        int index;
        bool operator<(const Open& other) const // the best is taken first
        {
            return score != other.score ? score > other.score : index > other.index;
        }
    };

    int index(Tile tile) const { return tile.y * columns_ + tile.x; }
    bool has(Tile tile) const
    {
        return tile.x >= 0 && tile.y >= 0 && tile.x < columns_ && tile.y < rows_;
    }

    int columns_;
    int rows_;
    std::vector<Node> nodes_;
    std::vector<Open> open_;
    unsigned search_ = 0;
};
