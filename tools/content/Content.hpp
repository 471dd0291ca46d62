#pragma once

#include <nlohmann/json.hpp>

#include <filesystem>
#include <map>
#include <string>

using Json = nlohmann::ordered_json;

// The game's content on its way from what we write by hand (resource/content: names, tempers,
// looks, the shape of the campaign) to the definition tables that ship. Each maker fills its tables
// from its sources and may read those that earlier makers filled.
class Content
{
public:
    Content(std::filesystem::path sources, std::filesystem::path target);

    // A hand-written source by its bare name; a missing or broken one ends the run with its name.
    const Json& source(const std::string& name);

    // The rows of a definition file, by the file's bare name ("defineCard"), keyed by text.
    Json& table(const std::string& name) { return tables_[name]; }

    // What pictures are made of, for the art tool: kind ("hero", "item", ...), then picture or
    // model.
    Json& looks(const std::string& kind) { return tables_["looks"][kind]; }

    // Writes every table whose text changed, so that only what depends on it is made again.
    void save() const;

private:
    std::filesystem::path sources_;
    std::filesystem::path target_;
    std::map<std::string, Json> read_;
    std::map<std::string, Json> tables_;
};

// A date as a table has it. There has to be one.
std::string dateOf(const Json& text);

// One maker a field of the game, each in the file of its name.
void makeHeroes(Content&);
void makeCampaign(Content&);
void makeHell(Content&);
void makePaths(Content&);
void makeGoods(Content&);
void makeShop(Content&);
void makeEvents(Content&);
void makeQuests(Content&);
