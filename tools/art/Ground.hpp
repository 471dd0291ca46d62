#pragma once

#include "Workshop.hpp"

// The picture of a whole map, cut into equal cells for the game, which shows only those in view.
// They are spread over as many sheets as there are names; cells count from 1, row by row from the
// upper left.
struct Cells
{
    int columns;
    int rows;
    std::vector<std::string> sheets;
    std::string name; // of a cell, with {} for its number

    void save(const Canvas& ground, const std::filesystem::path& target) const;
};

// A tile map: what can be walked on, and the roads of the enemy as lines. Places are in pixels from
// the lower left corner.
struct TileMap
{
    using Line = std::vector<std::pair<double, double>>;

    int columns;
    int rows;
    int tile;
    std::vector<bool> blocked; // row by row from the top
    std::vector<Line> lines;
    double roadWidth = 0;

    TileMap(int columns, int rows, int tile);
    void block(double x, double y, double width, double height);
    // `up` leads from the map's folder to that of all scenes.
    std::string text(const std::string& up) const;
};
