#include "game/role/WaySearch.hpp"

#include <algorithm>
#include <cstdlib>

// Steps to the side and across, in tenths of a tile.
static constexpr int side = 10;
static constexpr int across = 14;

static int estimate(engine::TileCoord from, engine::TileCoord to)
{
    const int x = std::abs(from.x - to.x);
    const int y = std::abs(from.y - to.y);
    return side * std::max(x, y) + (across - side) * std::min(x, y);
}

int WaySearch::steps(Tile from, Tile to)
{
    return std::max(std::abs(to.x - from.x), std::abs(to.y - from.y));
}

bool WaySearch::isStraight(Tile from, Tile to, const std::vector<std::uint8_t>& costs) const
{
    const int count = steps(from, to);
    for (int i = 1; i <= count; ++i) {
        const auto along = [&](int a, int b) {
            const int twice = 2 * (b - a) * i;
            return a + (twice + (twice < 0 ? -count : count)) / (2 * count);
        };
        const Tile tile{along(from.x, to.x), along(from.y, to.y)};
        if (!has(tile) || costs[static_cast<std::size_t>(index(tile))] != 1) return false;
    }
    return true;
}

std::vector<engine::TileCoord> WaySearch::find(Tile from, Tile to,
                                               const std::vector<std::uint8_t>& costs)
{
    const auto cost = [&](Tile tile) { return costs[static_cast<std::size_t>(index(tile))]; };
    if (!has(from) || !has(to) || from == to || cost(to) == closed) return {};

    ++search_;
    open_.clear();
    const auto node = [this](int at) -> Node& { return nodes_[static_cast<std::size_t>(at)]; };
    node(index(from)) = {search_, 0, -1, false};
    open_.push_back({estimate(from, to), index(from)});
    while (!open_.empty()) {
        std::pop_heap(open_.begin(), open_.end());
        const int at = open_.back().index;
        open_.pop_back();
        if (node(at).done) continue;
        node(at).done = true;
        const Tile here{at % columns_, at / columns_};
        if (here == to) break;
        for (int y = -1; y <= 1; ++y)
            for (int x = -1; x <= 1; ++x) {
                const Tile next{here.x + x, here.y + y};
                if ((!x && !y) || !has(next) || cost(next) == closed) continue;
                // Nobody squeezes past a corner.
                if (x && y &&
                    (cost({here.x + x, here.y}) == closed || cost({here.x, here.y + y}) == closed))
                    continue;
                const int sum = node(at).cost + (x && y ? across : side) * cost(next);
                Node& found = node(index(next));
                if (found.search == search_ && found.cost <= sum) continue;
                found = {search_, sum, at, false};
                open_.push_back({sum + estimate(next, to), index(next)});
                std::push_heap(open_.begin(), open_.end());
            }
    }
    if (node(index(to)).search != search_) return {};
    std::vector<Tile> way;
    for (int at = index(to); at != index(from); at = node(at).parent)
        way.push_back({at % columns_, at / columns_});
    std::ranges::reverse(way);
    return way;
}
