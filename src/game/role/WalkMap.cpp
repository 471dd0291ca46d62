/*
 * Keeps the walls, the roads and the number of figures that claim each tile. The constructor reads
 * walls and roads from the map; take and leave go through count, which changes the claims and the
 * search costs together. So nearestFree and findWay agree on where somebody stands.
 */
#include "game/role/WalkMap.hpp"

#include <fmt/format.h>

#include <cstdlib>
#include <limits>

using namespace engine;

// A way around somebody may be so many tiles longer than the one through him.
static constexpr std::uint8_t takenCost = 10;

WalkMap::WalkMap(const std::string& file)
    : TileMap(file),
      takers_(static_cast<std::size_t>(columns() * rows())),
      search_(columns(), rows())
{
    // Without this layer every tile is open. It only carries data, so it is hidden.
    if (auto* const meta = find<TileLayer>("meta")) {
        for (int y = 0; y < rows(); ++y)
            for (int x = 0; x < columns(); ++x)
                if (meta->property({x, y}, "blocked") == "true")
                    search_.setCost({x, y}, WaySearch::closed);
        meta->setVisible(false);
    }
    // Stops at the first number that is missing: with enemyline1 and enemyline3 only the first is
    // read.
    for (int line = 1; !objects(fmt::format("enemyline{}", line)).empty(); ++line)
        roads_.push_back(objects(fmt::format("enemyline{}", line)).front().points);
}

bool WalkMap::isValid(TileCoord tile) const
{
    return contains(tile) && search_.cost(tile) != WaySearch::closed;
}

void WalkMap::count(TileCoord tile, int change)
{
    for (int x = tile.x - 1; x <= tile.x + 1; ++x) {
        // Walls are skipped on taking and leaving alike, so the counts stay even and a wall is
        // never opened.
        if (!isValid({x, tile.y})) continue;
        const std::size_t at = index({x, tile.y});
        // A count, not a flag: figures at columns 3 and 5 both claim column 4, which stays taken
        // when one of them leaves. Each leave must match an earlier take of the same tile.
        takers_[at] += change;
        search_.setCost({x, tile.y}, takers_[at] ? takenCost : WaySearch::open);
    }
}

bool WalkMap::isTaken(TileCoord tile) const
{
    return contains(tile) && takers_[index(tile)] > 0;
}

std::vector<Vec2> WalkMap::findWay(Vec2 from, Vec2 to)
{
    const TileCoord start = tileAt(from);
    const TileCoord goal = tileAt(to);
    // On open ground nobody needs a search.
    if (goal == start || search_.isStraight(start, goal)) return {to};
    const std::vector<TileCoord> tiles = search_.find(start, goal);
    std::vector<Vec2> way;
    // Nor does he turn at every tile: he goes straight for the farthest that he can.
    TileCoord corner = start;
    // When the next tile can't be reached straight from the last corner, the present one becomes a
    // corner. Taken tiles are never straight, so through them he goes tile by tile.
    for (std::size_t i = 0; i + 1 < tiles.size(); ++i)
        if (!search_.isStraight(corner, tiles[i + 1])) {
            corner = tiles[i];
            way.push_back(middleOf(corner));
        }
    // Ends at the very point, not at the middle of its tile. If there is no way, the result is
    // empty.
    if (!tiles.empty()) way.push_back(to);
    return way;
}

std::optional<TileCoord> WalkMap::nearestFree(TileCoord to, TileCoord from) const
{
    constexpr int farthest = 6;
    std::optional<TileCoord> found;
    int best = std::numeric_limits<int>::max();
    // Goes outwards ring by ring and stops after the first with a free tile. Top and bottom rows
    // are walked whole, the others only at both ends: in ring 2, row 0 gives columns -2 and 2.
    // Ring 0 counts as a whole row, so the step is never 0.
    for (int ring = 0; ring <= farthest && !found; ++ring)
        for (int y = -ring; y <= ring; ++y)
            for (int x = -ring; x <= ring; x += std::abs(y) == ring ? 1 : 2 * ring) {
                const TileCoord tile{to.x + x, to.y + y};
                const int way = squaredDistance(tile, from);
                if (way >= best || !isFree(tile)) continue;
                best = way;
                found = tile;
            }
    return found;
}

Vec2 WalkMap::freePlaceNear(TileCoord tile, TileCoord from) const
{
    return middleOf(nearestFree(tile, from).value_or(tile));
}

const std::vector<Vec2>& WalkMap::road(int line) const
{
    // Static, because a reference to it is returned.
    static const std::vector<Vec2> none;
    return line >= 1 && line <= static_cast<int>(roads_.size())
               ? roads_[static_cast<std::size_t>(line - 1)]
               : none;
}
