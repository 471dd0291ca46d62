/*
 * Reads the recipes and tables and turns them into jobs for a workshop, which then makes what is
 * due. Styles from all recipes go to the artist first; after them come the sheets, particles and
 * pictures of each recipe, then the figures, icons, effects, city, battlefields and maps. Any
 * exception on the way ends the program with a message and code 1.
 */
#include "Battlefields.hpp"
#include "City.hpp"
#include "Effects.hpp"
#include "Figures.hpp"
#include "Icons.hpp"
#include "Names.hpp"

#include <fmt/format.h>

#include <cstdio>
#include <exception>
#include <fstream>

// A part of a recipe, which may not have one.
static const json& part(const json& recipe, const char* name)
{
    // Callers get a reference, so the empty object must outlive the call.
    static const json nothing = json::object();
    const auto found = recipe.find(name);
    return found == recipe.end() ? nothing : *found;
}

static json readJson(const std::filesystem::path& path)
{
    std::ifstream file(path);
    if (!file) throw std::runtime_error(fmt::format("{}: can't be read", path.string()));
    try {
        // The last argument lets the files contain comments. The parser doesn't know the file's
        // name, so the handler adds it.
        return json::parse(file, nullptr, true, true);
    } catch (const std::exception& error) {
        throw std::runtime_error(fmt::format("{}: {}", path.string(), error.what()));
    }
}

// Makes the game's pictures: make-art RECIPES NODE_MODULES TARGET. The target already holds the
// definition tables and the fonts.
int main(int count, char** arguments)
{
    if (count != 4) {
        std::fprintf(stderr, "usage: make-art RECIPES NODE_MODULES TARGET\n");
        return 2;
    }
    const std::filesystem::path recipes = arguments[1], modules = arguments[2],
                                target = arguments[3];
    try {
        Artist artist(modules / "@lobehub/fluent-emoji-3d/assets", target / "font");
        json all = json::object();
        // The stem becomes the key: figures.json is found as "figures" below. Every entry in the
        // folder must be readable as JSON, or the run ends here.
        for (const auto& entry : std::filesystem::directory_iterator(recipes))
            all[entry.path().stem().string()] = readJson(entry.path());
        // All styles must be known before the first job is added, because each picture's key is
        // taken from the styles at that moment.
        for (const json& recipe : all) artist.addStyles(part(recipe, "styles"));

        Workshop workshop(artist, target);
        for (const json& recipe : all) {
            for (const auto& [file, sheet] : part(recipe, "sheets").items())
                workshop.addSheet(file, sheet);
            for (const auto& [file, particles] : part(recipe, "particles").items())
                workshop.addText(file, particles.dump());
            // Kept in a variable because items() only refers to the object it walks through.
            const json pictures = spreadNames(part(recipe, "pictures"));
            for (const auto& [file, picture] : pictures.items()) workshop.addPicture(file, picture);
        }
        const json looks = readJson(target / "looks.json");
        addFigures(workshop, all.at("figures"), part(looks, "hero"), part(looks, "goddess"));
        addIcons(workshop, looks);
        addEffects(workshop, all.at("effects"), part(looks, "effect"));
        addCity(workshop, all.at("scenes").at("city"));
        const json fields = readJson(recipes / "../content/battlefields.json");
        addBattlefields(workshop, all.at("scenes").at("battlefields"), fields);
        addChapterMaps(workshop, all.at("scenes"), fields.at("themes"),
                       readJson(target / "stagePlaces.json"));
        if (const int made = workshop.run()) fmt::print("made {} pictures\n", made);
    } catch (const std::exception& error) {
        std::fprintf(stderr, "make-art: %s\n", error.what());
        return 1;
    }
}
