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
    static constexpr std::uint8_t open = 1; // what a tile of plain ground costs

    // All ground is open.
    WaySearch(int columns, int rows);

    // How many tiles of open ground it is worth to go around this one.
    std::uint8_t cost(Tile tile) const { return costs_[index(tile)]; }
    void setCost(Tile tile, std::uint8_t cost) { costs_[index(tile)] = cost; }

    // Whether every tile on the straight way costs no more than open ground.
    bool isStraight(Tile from, Tile to) const;

    // The tiles after `from` up to `to`, or none if there is no way.
    std::vector<Tile> find(Tile from, Tile to);

private:
    struct Node
    {
        unsigned search = 0; // the one that this was found in
        int cost = 0;
        std::uint32_t parent = 0;
        bool done = false;
    };

    // Where to go on from: tiles by the estimated cost of the whole way, the cheapest first and, of
    // several, the one with the lowest index.
    class Frontier
    {
    public:
        void start(std::uint32_t tile, int cost);
        void add(std::uint32_t tile, int cost);
        bool empty() const { return waiting_ == 0 && best_.empty(); }
        std::uint32_t takeBest();

    private:
        struct Entry
        {
            std::uint32_t tile;
            int next; // of the same cost
        };
        std::vector<Entry> entries_;
        std::vector<int> first_;          // entry of each cost, counted from the start's
        std::vector<std::uint32_t> best_; // a heap of those whose turn it is
        std::size_t turn_ = 0;
        int least_ = 0;
        int waiting_ = 0;
    };

    void goOn(std::uint32_t at, Tile to);
    std::uint32_t index(Tile tile) const
    {
        return static_cast<std::uint32_t>((tile.y + 1) * stride_ + tile.x + 1);
    }
    Tile tileAt(std::uint32_t index) const
    {
        const int at = static_cast<int>(index);
        return {at % stride_ - 1, at / stride_ - 1};
    }
    bool has(Tile tile) const
    {
        return tile.x >= 0 && tile.y >= 0 && tile.x < stride_ - 2 && tile.y < rows_;
    }

    // There is a closed tile around all, so that no step leads over the edge.
    int stride_;
    int rows_;
    std::vector<std::uint8_t> costs_;
    std::vector<Node> nodes_;
    Frontier frontier_;
    unsigned search_ = 0;
};
