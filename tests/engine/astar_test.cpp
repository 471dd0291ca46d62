/*
 * Searches for a way through a tiny field whose wall leaves one gap, and checks the tiles and the
 * cost of the path. The field is what the search is built on: it supplies the starting node, the
 * neighbours with their costs, and the test for the goal.
 */
#include "game/role/AStar.hpp"

#include <gmock/gmock.h>

#include <array>
#include <cmath>

using ::testing::ElementsAre;

namespace {

using Tile = std::pair<int, int>;

// A field with a wall that has one gap.
struct Field
{
    using Search = AStar<Tile, Field>;
    static constexpr std::array<std::string_view, 4> tiles{"..#..", "..#..", "..#..", "....."};

    static bool open(Tile tile)
    {
        // The bounds are tested first, as a negative number would become a huge index. The row
        // comes first: tiles[y][x].
        const auto [x, y] = tile;
        return x >= 0 && y >= 0 && y < 4 && x < 5 &&
               tiles[static_cast<std::size_t>(y)][static_cast<std::size_t>(x)] == '.';
    }
    static std::string name(Tile tile)
    {
        return std::to_string(tile.first) + "," + std::to_string(tile.second);
    }

    std::optional<Search::Node> getNode(Tile tile) const
    {
        if (!open(tile)) return {};
        return Search::Node{tile, 0, name(tile), nullptr, 0};
    }
    std::vector<Search::Node> getAdjacentNodes(const Search::Node& node, Tile goal) const
    {
        std::vector<Search::Node> nodes;
        // A shared copy, so that the way back can still be followed when the node itself is gone.
        const auto parent = std::make_shared<Search::Node>(node);
        for (const auto& [x, y] : {Tile{1, 0}, {-1, 0}, {0, 1}, {0, -1}}) {
            const Tile next{node.location.first + x, node.location.second + y};
            const double cost = node.mCost + 1;
            // Steps go along rows and columns and cost 1, so this distance never exceeds what is
            // really left, and the path found is a shortest one. From (1, 2) to (3, 2), the
            // neighbour (1, 3) has cost 1 and 3 left, together 4.
            const double left =
                std::abs(goal.first - next.first) + std::abs(goal.second - next.second);
            if (open(next)) nodes.push_back({next, cost, name(next), parent, cost + left});
        }
        return nodes;
    }
    bool locationsAreEqual(Tile a, Tile b) const { return a == b; }
};

} // namespace

TEST(AStar, GoesRoundAWall)
{
    Field field;
    const Field::Search search(field);
    const auto path = search.findPath({1, 2}, {3, 2});
    ASSERT_TRUE(path);
    std::vector<Tile> way;
    for (const auto& node : path->nodes) way.push_back(node.location);
    // The start isn't part of the path, so four steps give four nodes.
    EXPECT_THAT(way, ElementsAre(Tile{1, 3}, Tile{2, 3}, Tile{3, 3}, Tile{3, 2}));
    EXPECT_EQ(path->totalCost, 4);
    EXPECT_FALSE(search.findPath({2, 0}, {3, 2})) << "from within the wall";
}
