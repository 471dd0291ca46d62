/*
 * Keeps named paths as JSON, one to a line of a text file in the form name-path. Loading fills a
 * map in memory; add changes only that map and update only appends to the file, so a caller who
 * wants both calls both.
 */
#include "game/role/PathMap.hpp"

#include "engine/Loop.hpp"
#include "game/common/Utils.hpp"

#include <cmath>

using engine::loop;
using nlohmann::json;

static constexpr const char* fileName = "paths.json";

// Paths run over whole tiles.
static json onTiles(json path)
{
    // Rounds down, not towards zero: 3.7 becomes 3 and -0.5 becomes -1.
    for (json& point : path)
        if (point.is_structured())
            for (json& number : point)
                if (number.is_number_float())
                    number = static_cast<int>(std::floor(number.get<double>()));
    return path;
}

void PathMap::load()
{
    for (const std::string& line : split(loop().files.readWritten(fileName).value_or(""), "\n")) {
        const std::size_t hyphen = line.find('-');
        if (hyphen == std::string::npos) continue;
        // The first hyphen ends the name, so minus signs in the path do no harm. A line that
        // doesn't parse is skipped.
        json path = json::parse(line.substr(hyphen + 1), nullptr, false);
        // A later line replaces an earlier one of the same name, so what was appended last wins.
        if (!path.is_discarded()) content_[line.substr(0, hyphen)] = std::move(path);
    }
}

void PathMap::reload()
{
    content_.clear();
    load();
}

const json* PathMap::get(const std::string& key) const
{
    const auto path = content_.find(key);
    return path == content_.end() ? nullptr : &path->second;
}

void PathMap::add(const std::map<std::string, json>& paths)
{
    for (const auto& [key, path] : paths)
        if (!path.empty()) content_.try_emplace(key, onTiles(path));
}

bool PathMap::update(const std::map<std::string, json>& paths) const
{
    std::string lines;
    for (const auto& [key, path] : paths) lines += key + "-" + onTiles(path).dump() + "\n";
    return lines.empty() || loop().files.append(fileName, lines);
}
