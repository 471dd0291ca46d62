#include "Content.hpp"

#include <algorithm>
#include <cmath>
#include <map>

// Where the stages of a chapter stand on its map, and the dots that lead from one to the next.

// Stages stand in three rows, which are walked like a meadow that is mown, and not quite straight.
static Json placeOf(int stage, int stages)
{
    const int perRow = (stages + 2) / 3;
    const int row = stage / perRow, step = stage % perRow;
    const int column = row % 2 == 0 ? step : perRow - 1 - step;
    const double x = 140 + 1050.0 * (column + 0.5) / perRow;
    return {{"x", std::lround(x)}, {"y", 560 - 175 * row + std::lround(25 * std::sin(x / 130))}};
}

// On the road, which is painted through all stages in one curve and so runs wide where it turns.
static Json dotsBefore(const Json& places, std::size_t stage)
{
    Json dots = Json::array();
    for (const double share : {0.3, 0.5, 0.7}) {
        Json dot = Json::object();
        for (const char* axis : {"x", "y"}) {
            const auto at = [&](std::size_t i) {
                return places[std::min(i, places.size() - 1)][axis].get<double>();
            };
            const double from = at(stage - 1), to = at(stage), rest = 1 - share;
            const double leaves = from + (to - at(stage < 2 ? 0 : stage - 2)) / 6;
            const double comes = to - (at(stage + 1) - from) / 6;
            dot[axis] = std::lround(rest * rest * rest * from + 3 * rest * rest * share * leaves +
                                    3 * rest * share * share * comes + share * share * share * to);
        }
        dots.push_back(dot);
    }
    return dots;
}

// On hell's maps the cities stand for the stages.
void makePaths(Content& content)
{
    std::map<int, int> stages;
    for (const auto& [id, row] : content.table("defineSection").items())
        if (row["floor_id"] == 0) ++stages[row["chapter_id"].get<int>()];
    for (const auto& [id, city] : content.table("defineCity").items())
        ++stages[city["chapter_id"].get<int>()];

    for (const auto& [chapter, count] : stages) {
        Json places = Json::array(), paths = Json::array();
        for (int i = 0; i < count; ++i) places.push_back(placeOf(i, count));
        for (std::size_t i = 1; i < places.size(); ++i) paths.push_back(dotsBefore(places, i));
        content.table("definePos")[std::to_string(chapter)] = paths;
        content.table("stagePlaces")[std::to_string(chapter)] = places;
    }
}
