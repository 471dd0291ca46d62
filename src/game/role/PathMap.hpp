#pragma once

#include <nlohmann/json.hpp>

#include <map>
#include <string>

// Paths that were drawn for a map, by their names, in a file that only grows.
class PathMap
{
public:
    PathMap() { load(); }

    void load();
    void reload();
    // Nothing for a name that has no path.
    const nlohmann::json* get(const std::string& key) const;
    // In memory, unless there is such a path already.
    void add(const std::map<std::string, nlohmann::json>& paths);
    // In the file.
    bool update(const std::map<std::string, nlohmann::json>& paths) const;

private:
    std::map<std::string, nlohmann::json> content_;
};
