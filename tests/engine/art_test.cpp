/*
 * Checks the built art against what the game asks of it, reading the real resources instead of
 * made-up ones. Some tests open the files themselves; others load them through a loop and compare
 * the count of failures before and after. Two of them turn strict mode on for the loading and off
 * again, since it isn't tied to one loop. Lists of files, sections and models come from the
 * resources themselves where they can, so new art is checked without a change here.
 */
#include "engine/Files.hpp"
#include "engine/Guard.hpp"
#include "engine/Loop.hpp"
#include "engine/TileMap.hpp"
#include "game/role/HeroResource.hpp"

#include <SDL_image.h>
#include <fmt/format.h>
#include <gmock/gmock.h>
#include <nlohmann/json.hpp>

#include <filesystem>
#include <set>

using namespace engine;
using nlohmann::json;
using testing::IsSupersetOf;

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
    // A missing file isn't handled: each caller names one that must be there.
    return json::parse(*readFile(engine::builtResources() / name));
}

TEST(Art, SheetsHaveTheirPicturesInside)
{
    const auto sheets = built(".plist");
    // With no sheets the loop below would check nothing and still pass.
    ASSERT_FALSE(sheets.empty());
    for (const std::string& name : sheets) {
        const json sheet = parse(name);
        if (!sheet.contains("frames")) continue; // particles are called alike
        const auto image = engine::builtResources() / name;
        const std::unique_ptr<SDL_Surface, decltype(&SDL_FreeSurface)> pixels(
            IMG_Load((image.parent_path() / sheet.at("image")).c_str()), SDL_FreeSurface);
        ASSERT_TRUE(pixels) << name;
        for (const auto& [frame, area] : sheet.at("frames").items()) {
            // An area is x, y, width and height. One at x 100 that is 28 wide needs a picture of
            // at least 128.
            EXPECT_LE(area[0].get<int>() + area[2].get<int>(), pixels->w) << name << " " << frame;
            EXPECT_LE(area[1].get<int>() + area[3].get<int>(), pixels->h) << name << " " << frame;
        }
    }
}

// Loading tells of every bone without its picture and every movement of a bone that isn't there.
TEST(Art, ArmaturesAreWhole)
{
    Loop loop(std::make_unique<ManualClock>());
    loop.files.searchGame();
    // The count runs on from test to test, so only its growth tells anything about this one.
    const int before = failures();
    setStrict(true);
    for (const std::string& file : built(".ExportJson")) {
        loop.armatures.load(file);
        const std::string name = std::filesystem::path(file).stem();
        if (name.ends_with("_main")) continue; // the same figure by another name
        EXPECT_TRUE(loop.armatures.has(name)) << file;
    }
    for (int model = 1; model < 1000; ++model)
        for (const auto& stem : HeroResource::effective(model)) // loaded for a fight with him
            EXPECT_TRUE(loop.armatures.has(std::string(stem.substr(stem.rfind('/') + 1)))) << stem;
    setStrict(false);
    EXPECT_EQ(failures(), before);
}

TEST(Art, EveryStageHasItsMapAndScenery)
{
    Loop loop(std::make_unique<ManualClock>());
    loop.files.searchGame();
    const int before = failures();
    setStrict(true);
    // A set, because several sections may share a map. The town isn't in any section's list and is
    // put in by hand.
    std::set<std::string> maps{"scene/main/china/tilemap_china_town.tmx"};
    const json sections = parse("defineSection.json");
    for (const auto& [id, section] : sections.items()) {
        const std::string map = section.at("map");
        maps.insert("scene/quest/" + section.at("tmx_id").get<std::string>() + ".tmx");
        // For map 7 the second sheet is "scene/quest/map7/bg/7_2.plist", and the frames looked for
        // afterwards are "7bg_01.jpg" and "7bg_250.jpg".
        for (int sheet = 1; sheet <= 3; ++sheet)
            loop.pictures.loadSheet(fmt::format("scene/quest/map{0}/bg/{0}_{1}.plist", map, sheet));
        EXPECT_TRUE(loop.pictures.hasFrame(map + "bg_01.jpg")) << id;
        EXPECT_TRUE(loop.pictures.hasFrame(map + "bg_250.jpg")) << id;
    }
    for (const std::string& file : maps) {
        const auto map = make<TileMap>(file);
        EXPECT_GT(map->columns(), 20) << file;
        // Maps of fights need objects in "enemyline1"; the town under scene/main is let off.
        EXPECT_TRUE(file.starts_with("scene/main") || !map->objects("enemyline1").empty()) << file;
    }
    setStrict(false);
    EXPECT_EQ(failures(), before);
}

// What the rules of a fight play and wait for.
TEST(Art, EveryFighterCanDoWhatABattleAsks)
{
    Loop loop(std::make_unique<ManualClock>());
    loop.files.searchGame();
    const json looks = parse("looks.json");
    for (const auto& [model, look] : looks.at("hero").items()) {
        loop.armatures.load("hero/" + model + "/hero_" + model + ".ExportJson");
        const auto armature = loop.armatures.get("hero_" + model);
        EXPECT_GE(armature->boneIndex("attack_mark"), 0) << model;
        std::set<std::string> acting; // movements that do something to the enemy
        std::set<std::string> known;
        for (const auto& movement : *armature->movements) {
            known.insert(movement.name);
            // A movement counts as acting as soon as it has one event, whatever the event says.
            if (!movement.events.empty()) acting.insert(movement.name);
            for (const auto& event : movement.events)
                if (const auto fire = event.text.find("fire="); fire != std::string::npos) {
                    // Takes what follows "fire=", five characters, up to the first comma:
                    // "fire=arrow,3" asks for the armature "arrow". Without a comma the rest of
                    // the text is the name.
                    const std::string bullet = event.text.substr(fire + 5);
                    EXPECT_TRUE(loop.armatures.has(bullet.substr(0, bullet.find(',')))) << bullet;
                }
        }
        EXPECT_THAT(known, IsSupersetOf({"idle", "run", "hurt", "dead"})) << model;
        // These must exist and also carry events, while those in the line above need only exist.
        EXPECT_THAT(acting, IsSupersetOf({"attack_1_1", "skill_1", "skill_2", "skill_3"})) << model;
    }
}
