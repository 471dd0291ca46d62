#include "game/role/WalkMap.hpp"

#include <fmt/format.h>

#include <cstdlib>

using namespace engine;

// A way around somebody may be so many tiles longer than the one through him.
static constexpr std::uint8_t takenCost = 10;

WalkMap::WalkMap(const std::string& file)
    : TileMap(file),
      open_(static_cast<std::size_t>(columns() * rows()), 1),
      search_(columns(), rows())
{
    if (auto* const meta = find<TileLayer>("meta")) {
        for (int y = 0; y < rows(); ++y)
            for (int x = 0; x < columns(); ++x)
                if (meta->property({x, y}, "blocked") == "true")
                    open_[index({x, y})] = WaySearch::closed;
        meta->setVisible(false);
    }
    costs_ = open_;
    for (int line = 1; !objects(fmt::format("enemyline{}", line)).empty(); ++line)
        roads_.push_back(objects(fmt::format("enemyline{}", line)).front().points);
}

bool WalkMap::isValid(TileCoord tile) const
{
    return contains(tile) && open_[index(tile)] != WaySearch::closed;
}

void WalkMap::forgetTaken()
{
    for (const std::size_t tile : taken_) costs_[tile] = open_[tile];
    taken_.clear();
}

void WalkMap::take(TileCoord tile)
{
    if (!isValid(tile) || isTaken(tile)) return;
    costs_[index(tile)] = takenCost;
    taken_.push_back(index(tile));
}

bool WalkMap::isTaken(TileCoord tile) const
{
    return contains(tile) && costs_[index(tile)] == takenCost;
}

std::vector<Vec2> WalkMap::findWay(Vec2 from, Vec2 to)
{
    const TileCoord start = tileAt(from);
    const TileCoord goal = tileAt(to);
    if (goal == start) return {to};
    std::vector<Vec2> way;
    // On open ground nobody needs a search, nor turns at the middles of tiles.
    if (search_.isStraight(start, goal, costs_)) {
        const int steps = WaySearch::steps(start, goal);
        for (int i = 1; i < steps; ++i)
            way.push_back(from + (to - from) * (static_cast<float>(i) / static_cast<float>(steps)));
        way.push_back(to);
        return way;
    }
    std::vector<TileCoord> tiles = search_.find(start, goal, costs_);
    while (!tiles.empty() && isTaken(tiles.back())) tiles.pop_back();
    way.reserve(tiles.size());
    for (const TileCoord tile : tiles) way.push_back(tile == goal ? to : middleOf(tile));
    return way;
}

Vec2 WalkMap::freePlaceNear(TileCoord tile) const
{
    constexpr int farthest = 6;
    for (int distance = 0; distance <= farthest; ++distance)
        for (int y = -distance; y <= distance; ++y)
            for (int x = -distance; x <= distance; ++x) {
                const TileCoord near{tile.x + x, tile.y + y};
                if (std::max(std::abs(x), std::abs(y)) == distance && isValid(near) &&
                    !isTaken(near))
                    return middleOf(near);
            }
    return middleOf(tile);
}

const std::vector<Vec2>& WalkMap::road(int line) const
{
    static const std::vector<Vec2> none;
    return line >= 1 && line <= static_cast<int>(roads_.size())
               ? roads_[static_cast<std::size_t>(line - 1)]
               : none;
}
