/*
 * Reads each source once and keeps it, hands out tables to be filled in memory, and writes them
 * out only when save is called.
 */
#include "Content.hpp"

#include "rules/definitions/Date.hpp"

#include <fstream>
#include <sstream>
#include <stdexcept>

namespace fs = std::filesystem;

static std::string readText(const fs::path& path)
{
    // Binary, so that save compares the very bytes it wrote.
    std::ifstream file(path, std::ios::binary);
    std::ostringstream text;
    text << file.rdbuf();
    return text.str();
}

Content::Content(fs::path sources, fs::path target)
    : sources_(std::move(sources)),
      target_(std::move(target))
{}

const Json& Content::source(const std::string& name)
{
    // References handed out earlier stay good while more sources are read, as a map does not move
    // its entries.
    if (const auto read = read_.find(name); read != read_.end()) return read->second;
    const fs::path path = sources_ / (name + ".json");
    if (!fs::exists(path)) throw std::runtime_error(path.string() + ": missing");
    try {
        // The last flag lets sources carry comments.
        return read_[name] = Json::parse(readText(path), nullptr, true, true);
    } catch (const Json::exception& error) {
        throw std::runtime_error(path.string() + ": " + error.what());
    }
}

std::string dateOf(const Json& text)
{
    return define::Date::parse(text.get<std::string>()).text();
}

void Content::save() const
{
    fs::create_directories(target_);
    for (const auto& [name, rows] : tables_) {
        const fs::path path = target_ / (name + ".json");
        const std::string text = rows.dump(1) + "\n";
        // An unchanged file is left alone and keeps its time of writing.
        if (fs::exists(path) && readText(path) == text) continue;
        std::ofstream(path, std::ios::binary) << text;
    }
}
