/*
 * Compares the way search with a slow but simple one on 200 small grounds made at random. Ground
 * holds the costs and judges single steps, cheapest() gives the true minimum, and the test walks
 * the found way tile by tile, adds up its steps and expects the same sum. The seed fixes the
 * ground, so a failure can be repeated from the number it prints.
 */
#include "game/role/WaySearch.hpp"

#include <gtest/gtest.h>

#include <algorithm>
#include <cstdlib>
#include <limits>
#include <random>

using Tile = engine::TileCoord;

namespace {

constexpr int columns = 12;
constexpr int rows = 9;
constexpr int nowhere = std::numeric_limits<int>::max();

// Some ground with walls and people on it.
struct Ground
{
    explicit Ground(unsigned seed)
    {
        std::mt19937 random(seed);
        for (int y = 0; y < rows; ++y)
            for (int x = 0; x < columns; ++x) {
                const auto luck = random() % 10;
                ways.setCost({x, y}, luck < 3   ? WaySearch::closed
                                     : luck < 5 ? 10
                                                : WaySearch::open);
            }
    }

    bool isOpen(int x, int y) const
    {
        return x >= 0 && y >= 0 && x < columns && y < rows &&
               ways.cost({x, y}) != WaySearch::closed;
    }
    // Of one step, if it can be taken.
    int cost(Tile from, Tile to) const
    {
        // A diagonal step needs both tiles beside it open, so that no corner is cut. For a
        // straight step those two are the start and the end themselves.
        if (!isOpen(to.x, to.y) || !isOpen(to.x, from.y) || !isOpen(from.x, to.y)) return nowhere;
        // 14 to 10 is about the square root of 2. Going diagonally onto a tile of cost 10 makes
        // 140.
        return (from.x != to.x && from.y != to.y ? 14 : 10) * ways.cost(to);
    }
    // Of the cheapest way, found by trying every step until nothing gets cheaper.
    int cheapest(Tile from, Tile to) const
    {
        int costs[rows][columns];
        for (auto& row : costs) std::ranges::fill(row, nowhere);
        costs[from.y][from.x] = 0;
        for (bool better = true; better;) {
            better = false;
            // One number holds a tile and one of nine steps from it: 14 is tile (1, 0), since 14 /
            // 9 = 1, and the step (+1, 0).
            for (int at = 0; at < rows * columns * 9; ++at) {
                const Tile here{at / 9 % columns, at / 9 / columns};
                const Tile next{here.x + at % 3 - 1, here.y + at / 3 % 3 - 1};
                // Unreached tiles are left out before adding, as nowhere plus a step would
                // overflow. Neighbours outside the ground give nowhere too, so costs isn't read
                // beyond its edge.
                const int step = costs[here.y][here.x] == nowhere ? nowhere : cost(here, next);
                if (step == nowhere || costs[here.y][here.x] + step >= costs[next.y][next.x])
                    continue;
                costs[next.y][next.x] = costs[here.y][here.x] + step;
                better = true;
            }
        }
        return costs[to.y][to.x];
    }

    WaySearch ways{columns, rows};
};

TEST(Ways, TheCheapestIsFoundWhereThereIsOne)
{
    constexpr Tile from{0, 0};
    constexpr Tile to{columns - 1, rows - 1};
    int found = 0;
    for (unsigned seed = 0; seed < 200; ++seed) {
        Ground ground(seed);
        ground.ways.setCost(from, WaySearch::open);
        ground.ways.setCost(to, WaySearch::open);
        int sum = 0;
        Tile here = from;
        const auto way = ground.ways.find(from, to);
        for (const Tile next : way) {
            const int step = ground.cost(here, next);
            ASSERT_NE(step, nowhere) << "through a wall, or past its corner";
            ASSERT_LE(std::max(std::abs(next.x - here.x), std::abs(next.y - here.y)), 1);
            sum += step;
            here = next;
        }
        EXPECT_EQ(way.empty() ? nowhere : sum, ground.cheapest(from, to)) << seed;
        found += !way.empty();
    }
    // Grounds with and without a way must both occur, or half of the comparison is idle.
    EXPECT_GT(found, 50);
    EXPECT_LT(found, 200);
}

// Whoever was thrown into a wall walks out of it.
TEST(Ways, LeadOutOfAWall)
{
    Ground ground(1);
    ground.ways.setCost({5, 5}, WaySearch::closed);
    ground.ways.setCost({6, 5}, WaySearch::open);
    // The start may be closed, the goal may not.
    EXPECT_EQ(ground.ways.find({5, 5}, {6, 5}).size(), 1u);
    EXPECT_TRUE(ground.ways.find({6, 5}, {5, 5}).empty());
}

} // namespace
