#pragma once

#include <map>
#include <set>
#include <string>

// Remembers for which kind of scene a picture was loaded, so that a battle's pictures can go with
// it. What the city uses as well stays.
class AssetManager
{
public:
    void add(const std::string& sceneType, const std::string& texture);
    void remove(const std::string& sceneType);

private:
    std::map<std::string, std::set<std::string>> _datas;
};
