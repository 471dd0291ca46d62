#pragma once

#include <nlohmann/json.hpp>

#include <optional>
#include <string>

// Small JSON files of the player's own: the troupes that were last sent to attack and to defend.
class FileManager
{
public:
    std::string getFilePath(const std::string& name) const;
    bool getFilePathIsExist(const std::string& name) const;
    bool saveToFile(const std::string& name, const nlohmann::json& value) const;

    // Nothing if the troupe was never saved or can't be read.
    std::optional<nlohmann::json> loadGTroupe() const { return load("glist.json"); }
    std::optional<nlohmann::json> loadFTroupe() const { return load("flist.json"); }

private:
    std::optional<nlohmann::json> load(const std::string& name) const;
};
