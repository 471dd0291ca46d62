/*
 * Keeps JSON values as files in the engine's writable folder and reads them back.
 */
#include "game/player/FileManager.hpp"

#include "engine/Loop.hpp"

using engine::loop;

std::string FileManager::getFilePath(const std::string& name) const
{
    return (loop().files.writable() / name).string();
}

bool FileManager::getFilePathIsExist(const std::string& name) const
{
    return std::filesystem::exists(getFilePath(name));
}

bool FileManager::saveToFile(const std::string& name, const nlohmann::json& value) const
{
    return loop().files.write(name, value.dump());
}

std::optional<nlohmann::json> FileManager::load(const std::string& name) const
{
    const auto text = loop().files.readWritten(name);
    if (!text) return {};
    // With false the parser returns a discarded value for broken text instead of throwing, so a
    // damaged file counts as one never saved.
    nlohmann::json value = nlohmann::json::parse(*text, nullptr, false);
    if (value.is_discarded()) return {};
    return value;
}
