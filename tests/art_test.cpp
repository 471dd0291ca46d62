/*
 * Walks through the built resources and checks that the frames of every .plist sheet lie inside
 * the picture that the sheet names.
 */
#include "engine/Files.hpp"

#include <SDL_image.h>
#include <gtest/gtest.h>
#include <nlohmann/json.hpp>

#include <filesystem>

using nlohmann::json;

// Every built file of a kind, by its name below the resources.
static std::vector<std::string> built(const std::string& ending)
{
    std::vector<std::string> names;
    const std::filesystem::path root = engine::builtResources();
    for (const auto& entry : std::filesystem::recursive_directory_iterator(root))
        if (entry.path().extension() == ending)
            names.push_back(std::filesystem::relative(entry.path(), root).string());
    return names;
}

static json parse(const std::string& name)
{
    // Takes a name as built() gives it, relative to the resources. The sheets are JSON in spite of
    // their ending.
    return json::parse(*engine::readFile(engine::builtResources() / name));
}

TEST(Art, SheetsHaveTheirPicturesInside)
{
    const auto sheets = built(".plist");
    // Without a single sheet the loop would pass and have checked nothing.
    ASSERT_FALSE(sheets.empty());
    for (const std::string& name : sheets) {
        const json sheet = parse(name);
        const auto image = engine::builtResources() / name;
        const std::unique_ptr<SDL_Surface, decltype(&SDL_FreeSurface)> pixels(
            IMG_Load((image.parent_path() / sheet.at("image")).c_str()), SDL_FreeSurface);
        ASSERT_TRUE(pixels) << name;
        for (const auto& [frame, area] : sheet.at("frames").items()) {
            // An area is x, y, width and height: x 96 and width 32 just fit into a picture 128
            // wide.
            EXPECT_LE(area[0].get<int>() + area[2].get<int>(), pixels->w) << name << " " << frame;
            EXPECT_LE(area[1].get<int>() + area[3].get<int>(), pixels->h) << name << " " << frame;
        }
    }
}
