#pragma once

#include "Content.hpp"
#include "rules/definitions/StagePlan.hpp"

struct Place
{
    double x, y;
};

// The ground of a stage, in points from its lower left corner: where its headquarters lie and its
// roads run. Tables write places as rectangles around them.
class Battlefield
{
public:
    static constexpr int tile = 48, columns = 100, rows = 30;

    Battlefield(Content&, int id);

    const std::string& id() const { return id_; }
    Place ours() const { return roads_.front().back(); }
    Place theirs() const { return roads_.front().front(); }

    // A place on a road, counted from 1, at a part of its length from the enemy's headquarters; and
    // the number of the next corner from there.
    Place onRoad(int road, double part) const;
    int cornerAfter(int road, double part) const;

    // The corners of the first road, as "x|y" joined by ",".
    std::string line() const;

    static define::Area around(Place middle, int width = 2 * tile, int height = 2 * tile);

private:
    std::vector<Place> road(int number) const;

    std::string id_;
    std::vector<std::vector<Place>> roads_;
};
