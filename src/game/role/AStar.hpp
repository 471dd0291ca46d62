#pragma once

#include <algorithm>
#include <memory>
#include <optional>
#include <set>
#include <string>
#include <utility>
#include <vector>

// Looks for a way across any map that can name a place's neighbours. The map says by a node's score
// which one to go on from, such as its cost and an estimate of what is left. It offers
//     std::optional<Node> getNode(location)
//     std::vector<Node> getAdjacentNodes(node, goal)     each with its cost, score and parent
//     bool locationsAreEqual(location, location)
template <class Location, class Map>
class AStar
{
public:
    struct Node
    {
        Location location{};
        double mCost = 0; // of getting here
        std::string lid;  // what tells this place from others
        std::shared_ptr<const Node> parent;
        double score = 0;
    };
    struct Path
    {
        std::vector<Node> nodes; // from the first step to the goal
        double totalCost = 0;
    };

    explicit AStar(Map& map) : map_(map) {}

    std::optional<Path> findPath(const Location& start, const Location& goal) const
    {
        const std::optional<Node> first = map_.getNode(start);
        if (!first) return {};
        std::vector<Node> open{*first};
        std::set<std::string> closed;
        while (!open.empty()) {
            const auto best = std::ranges::min_element(open, {}, &Node::score);
            const Node current = *best;
            open.erase(best);
            closed.insert(current.lid);
            for (Node& node : map_.getAdjacentNodes(current, goal)) {
                if (map_.locationsAreEqual(node.location, goal)) return pathTo(node);
                if (closed.contains(node.lid)) continue;
                const auto known = std::ranges::find(open, node.lid, &Node::lid);
                if (known == open.end())
                    open.push_back(std::move(node));
                else if (node.mCost < known->mCost)
                    *known = std::move(node);
            }
        }
        return {};
    }

private:
    static Path pathTo(const Node& goal)
    {
        Path path{{goal}, goal.mCost};
        for (auto node = goal.parent; node && node->parent; node = node->parent)
            path.nodes.push_back(*node);
        std::ranges::reverse(path.nodes);
        return path;
    }

    Map& map_;
};
