/*
 * Turns the roads of a field, given as corners on a grid of tiles, into points and finds places
 * along them. Each road runs from the enemy's headquarters to ours, and a part of 0 to 1 measures
 * the way between.
 */
#include "Battlefield.hpp"

#include <fmt/format.h>

#include <algorithm>
#include <cmath>
#include <stdexcept>

Battlefield::Battlefield(Content& content, int id) : id_(std::to_string(id))
{
    const Json& fields = content.source("battlefields")["fields"];
    if (!fields.contains(id_)) throw std::runtime_error("battlefields.json: no field " + id_);
    // Corners lie in the middle of their tile: column 3, row 10 becomes 168, 504.
    for (const Json& corners : fields[id_]["roads"]) {
        roads_.emplace_back();
        for (const Json& corner : corners)
            roads_.back().push_back(
                {(corner[0].get<double>() + 0.5) * tile, (corner[1].get<double>() + 0.5) * tile});
    }
}

// Fields with fewer roads than a plan of attack asks for use their last one.
std::vector<Place> Battlefield::road(int number) const
{
    // Numbers start at 1; 0 would wrap around to a huge index. With two roads, number 3 gives the
    // second.
    return roads_[std::min(static_cast<std::size_t>(number), roads_.size()) - 1];
}

static double distance(Place a, Place b)
{
    return std::hypot(a.x - b.x, a.y - b.y);
}

static double lengthOf(const std::vector<Place>& corners)
{
    double length = 0;
    for (std::size_t i = 1; i < corners.size(); ++i) length += distance(corners[i - 1], corners[i]);
    return length;
}

int Battlefield::cornerAfter(int number, double part) const
{
    const std::vector<Place> corners = road(number);
    double left = part * lengthOf(corners);
    for (std::size_t i = 1; i < corners.size(); ++i) {
        // With stretches of 100 and 200, part 0.5 leaves 150, then 50, then -150, so the answer is
        // corner 2. Part 1 never gets below zero and falls through to the last corner.
        left -= distance(corners[i - 1], corners[i]);
        if (left < 0) return static_cast<int>(i);
    }
    return static_cast<int>(corners.size()) - 1;
}

Place Battlefield::onRoad(int number, double part) const
{
    const std::vector<Place> corners = road(number);
    const std::size_t next = static_cast<std::size_t>(cornerAfter(number, part));
    const std::vector<Place> passed(corners.begin(),
                                    corners.begin() + static_cast<std::ptrdiff_t>(next));
    const Place from = corners[next - 1], to = corners[next];
    // In the same example 100 is already passed, so the share is (150 - 100) / 200 = 0.25 of the
    // second stretch.
    const double share = (part * lengthOf(corners) - lengthOf(passed)) / distance(from, to);
    return {std::lerp(from.x, to.x, share), std::lerp(from.y, to.y, share)};
}

std::string Battlefield::line() const
{
    std::string text;
    for (const Place& corner : roads_.front())
        text += fmt::format("{}{:.0f}|{:.0f}", text.empty() ? "" : ",", corner.x, corner.y);
    return text;
}

define::Area Battlefield::around(Place middle, int width, int height)
{
    const auto corner = [](double at, int size) {
        return static_cast<float>(std::round(at - size / 2.0));
    };
    return {corner(middle.x, width), corner(middle.y, height), static_cast<float>(width),
            static_cast<float>(height)};
}
