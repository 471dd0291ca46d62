/*
 * Finds the cheapest way over a grid by A*. find takes the most promising tile from the Frontier,
 * and goOn spreads from it to its neighbours until the goal comes up. The nodes are kept between
 * searches; a node counts only if it bears the number of the present one. A closed border around
 * the grid spares goOn any check for the edge.
 */
#include "game/role/WaySearch.hpp"

#include <algorithm>
#include <cstdlib>
#include <functional>
#include <limits>
#include <utility>

// Steps to the side and across, in tenths of a tile.
static constexpr int side = 10;
// Close to 10 times the root of 2. Both steps must stay even, as the Frontier halves the costs.
static constexpr int across = 14;

static int estimate(engine::TileCoord from, engine::TileCoord to)
{
    const int x = std::abs(from.x - to.x);
    const int y = std::abs(from.y - to.y);
    // For 3 columns and 1 row this gives 30 + 4 = 34: one step across and two to the side.
    return side * std::max(x, y) + (across - side) * std::min(x, y);
}

// A grid of 4 by 3 gets 6 * 5 = 30 tiles, all closed at first; then the inner ones are opened.
WaySearch::WaySearch(int columns, int rows)
    : stride_(columns + 2),
      rows_(rows),
      costs_(static_cast<std::size_t>(stride_ * (rows + 2)), closed),
      nodes_(costs_.size())
{
    for (int y = 0; y < rows; ++y)
        for (int x = 0; x < columns; ++x) setCost({x, y}, open);
}

bool WaySearch::isStraight(Tile from, Tile to) const
{
    const int count = std::max(std::abs(to.x - from.x), std::abs(to.y - from.y));
    // The first tile isn't looked at, since whoever sets out may be standing on it.
    for (int i = 1; i <= count; ++i) {
        const auto along = [&](int a, int b) {
            const int twice = 2 * (b - a) * i;
            // Rounds to the nearest tile, alike in both directions: 2 rows over 5 columns give
            // rows 0, 1, 1, 2, 2, and -2 gives the same with a minus.
            return a + (twice + (twice < 0 ? -count : count)) / (2 * count);
        };
        const Tile tile{along(from.x, to.x), along(from.y, to.y)};
        if (!has(tile) || costs_[index(tile)] != open) return false;
    }
    return true;
}

// --- The frontier

static constexpr int none = -1;

// Tiles of the present cost lie in a heap, dearer ones in a linked list for each cost, with first_
// pointing into entries_.
void WaySearch::Frontier::start(std::uint32_t tile, int cost)
{
    std::ranges::fill(first_, none);
    entries_.clear();
    best_.assign(1, tile);
    turn_ = 0;
    least_ = cost;
    waiting_ = 0;
}

void WaySearch::Frontier::add(std::uint32_t tile, int cost)
{
    // With a least cost of 40, one of 48 goes to place 4. A cost below the present turn would land
    // in a list that has been passed, and never come out.
    const auto place = static_cast<std::size_t>(cost - least_) / 2; // all costs are even
    if (place == turn_) {
        best_.push_back(tile);
        std::ranges::push_heap(best_, std::greater());
        return;
    }
    // The place is at least 1 here, since turn 0 goes to the heap, so doubling it makes enough
    // room.
    if (place >= first_.size()) first_.resize(2 * place, none);
    entries_.push_back({tile, first_[place]});
    first_[place] = static_cast<int>(entries_.size()) - 1;
    ++waiting_;
}

std::uint32_t WaySearch::Frontier::takeBest()
{
    // Must not be called on an empty frontier: the search for the next list would find no end. Of
    // tiles with equal cost the lowest number comes first, in whatever order they were added.
    if (best_.empty()) {
        while (first_[++turn_] == none) {
        }
        for (int at = first_[turn_]; at != none; at = entries_[static_cast<std::size_t>(at)].next) {
            best_.push_back(entries_[static_cast<std::size_t>(at)].tile);
            --waiting_;
        }
        std::ranges::make_heap(best_, std::greater());
    }
    std::ranges::pop_heap(best_, std::greater());
    const std::uint32_t best = best_.back();
    best_.pop_back();
    return best;
}

// --- The search

// From a tile to all around it.
void WaySearch::goOn(std::uint32_t at, Tile to)
{
    const Tile here = tileAt(at);
    const int cost = nodes_[at].cost;
    const Node& goal = nodes_[index(to)];
    // Once the goal has been reached, only tiles that promise a cheaper way are still added.
    const int known = goal.search == search_ ? goal.cost : std::numeric_limits<int>::max();
    for (int y = -1; y <= 1; ++y)
        for (int x = -1; x <= 1; ++x) {
            const auto next = at + static_cast<std::uint32_t>(y * stride_ + x);
            if (costs_[next] == closed) continue;
            // Nobody squeezes past a corner.
            if (x && y &&
                (costs_[at + static_cast<std::uint32_t>(x)] == closed ||
                 costs_[at + static_cast<std::uint32_t>(y * stride_)] == closed))
                continue;
            // The cost of the tile entered multiplies the step: one across onto a tile of cost 10
            // adds 140.
            const int sum = cost + (x && y ? across : side) * costs_[next];
            Node& found = nodes_[next];
            if (found.search == search_ && found.cost <= sum) continue;
            // A cheaper way replaces the old one, and the tile is added again. Its older entry
            // stays in the frontier.
            found = {search_, sum, at, false};
            const int whole = sum + estimate({here.x + x, here.y + y}, to);
            if (whole < known) frontier_.add(next, whole);
        }
}

std::vector<engine::TileCoord> WaySearch::find(Tile from, Tile to)
{
    if (!has(from) || !has(to) || from == to || costs_[index(to)] == closed) return {};

    // Makes all earlier nodes stale without clearing them.
    ++search_;
    const std::uint32_t start = index(from);
    const std::uint32_t goal = index(to);
    nodes_[start] = {search_, 0, start, false};
    frontier_.start(start, estimate(from, to));
    while (!frontier_.empty()) {
        const std::uint32_t at = frontier_.takeBest();
        if (at == goal) break;
        // A tile that was added twice is spread from only once.
        if (!std::exchange(nodes_[at].done, true)) goOn(at, to);
    }
    if (nodes_[goal].search != search_) return {};
    std::vector<Tile> way;
    // Follows the parents back from the goal. The start is left out, so the way begins with the
    // first step.
    for (std::uint32_t at = goal; at != start; at = nodes_[at].parent) way.push_back(tileAt(at));
    std::ranges::reverse(way);
    return way;
}
