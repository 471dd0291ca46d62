/*
 * Writes small map and particle files into a folder of its own and checks what the engine makes of
 * them. Maps are wrapped in a fixed head of 3 by 2 tiles, so a test gives just the inside. Files
 * count rows and heights from the top while nodes count from the bottom, and most of the numbers
 * here come from turning one into the other. Faulty parts are reported on the error output and the
 * rest of a map stays usable.
 */
#include "engine/Loop.hpp"
#include "engine/Particles.hpp"
#include "engine/TileMap.hpp"

#include <fmt/format.h>
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <filesystem>
#include <fstream>
#include <unistd.h>

using namespace engine;
namespace fs = std::filesystem;

namespace {

class TileMapTest : public testing::Test
{
protected:
    // The process number keeps test runs at the same time out of each other's folder.
    TileMapTest() : folder_(fs::path(testing::TempDir()) / fmt::format("map{}", getpid()))
    {
        fs::create_directories(folder_);
        loop_.files.searchLast(folder_);
    }
    ~TileMapTest() override { fs::remove_all(folder_); }

    void write(const std::string& name, const std::string& text)
    {
        // The temporary stream is closed at the end of this statement, so the file is complete
        // before it is read.
        std::ofstream(folder_ / name) << text;
    }

    // A map of 3 x 2 tiles, 10 wide and 20 high, with whatever else is asked for.
    std::shared_ptr<TileMap> map(const std::string& inside)
    {
        write("map.tmx",
              R"(<?xml version="1.0"?><map orientation="orthogonal" width="3" height="2")"
              R"( tilewidth="10" tileheight="20">)" +
                  inside + "</map>");
        return make<TileMap>("map.tmx");
    }

    fs::path folder_;
    // The loop owns the clock and deletes it; this reference lets the tests set the time. It has
    // to be declared before the loop, because members are made in this order.
    ManualClock& clock_ = *new ManualClock;
    Loop loop_{std::unique_ptr<Clock>(&clock_)};
};

} // namespace

TEST_F(TileMapTest, ReadsLayersHoweverTheyArePacked)
{
    // 1 2 3 / 0 0 5, the 5 mirrored
    const auto layers = map(R"(
        <layer name="csv" width="3" height="2"><data encoding="csv">1,2,3,
        0,0,2147483653</data></layer>
        <layer name="plain" visible="0"><data encoding="base64">
            AQAAAAIAAAADAAAAAAAAAAAAAAAFAACA
        </data></layer>
        <layer name="zlib"><data encoding="base64" compression="zlib">
            eJxjZGBgYAJiZgYEYGVgaAAAARwAjA==
        </data></layer>)");
    for (const char* const name : {"csv", "plain", "zlib"}) {
        // The two packed layers give no size of their own and take the map's.
        const auto& layer = layers->get<TileLayer>(name);
        EXPECT_EQ(layer.tile({0, 0}), 1u) << name;
        EXPECT_EQ(layer.tile({2, 0}), 3u) << name;
        // The csv value is 2147483648 + 5: the highest bit says mirrored, and the tile is given
        // without it.
        EXPECT_EQ(layer.tile({2, 1}), 5u) << name;
        EXPECT_EQ(layer.tile({3, 0}), 0u) << "beyond the edge";
    }
    EXPECT_FALSE(layers->get("plain").visible());
    const auto taken = layers->get("csv").remove();
    // The scene is a temporary and gone after this line; the layer lives on through the pointer
    // taken from the map.
    make<Scene>()->add(taken);
    EXPECT_EQ(layers->find("csv"), nullptr);
}

TEST_F(TileMapTest, KnowsPlacesObjectsAndProperties)
{
    const auto town = map(R"(
        <properties><property name="music" value="town.mp3"/></properties>
        <tileset firstgid="4"><tile id="1"><properties><property name="wall" value="yes"/></properties></tile>
        </tileset>
        <layer name="meta"><data encoding="csv">0,0,0,0,5,0</data></layer>
        <objectgroup name="births"><object name="boss" x="5" y="10" width="4" height="6"/>
        <object name="road" x="0" y="40"><polyline points="0,0 10,-5.5"/></object></objectgroup>)");
    // The map is 2 * 20 = 40 high, so 39 is one unit below its top and in row 0; 12 / 10 gives
    // column 1.
    EXPECT_EQ(town->tileAt({12, 39}), (TileCoord{1, 0})) << "rows are counted from above";
    // Rounded down, not towards zero, or places just left of the map would fall into column 0.
    EXPECT_EQ(town->tileAt({-1, -1}), (TileCoord{-1, 2}));
    EXPECT_EQ(town->tileAt(town->middleOf({2, 1})), (TileCoord{2, 1}));
    // Numbers start at 4 in this tileset, so its tile 1 is the 5 in the layer, which stands in the
    // middle of the second row.
    EXPECT_EQ(town->get<TileLayer>("meta").property({1, 1}, "wall"), "yes");
    EXPECT_EQ(town->get<TileLayer>("meta").property({0, 1}, "wall"), "");
    EXPECT_EQ(town->properties().at("music"), "town.mp3");
    const auto& births = town->objects("births");
    // The lines below index into the list, so the test has to end here if it is too short.
    ASSERT_EQ(births.size(), 2u);
    // Turned over with its own height: 40 - 10 - 6 = 24.
    EXPECT_EQ(births[0].place, (Rect{5, 24, 4, 6}));
    // Points are relative to their object, so just the sign of y changes.
    EXPECT_EQ(births[1].points, (std::vector<Vec2>{{0, 0}, {10, 5.5}}));
    EXPECT_TRUE(town->objects("none").empty());
}

TEST_F(TileMapTest, SaysWhatIsWrongAndShowsTheRest)
{
    struct Case
    {
        const char* inside;
        const char* complaint;
    };
    const Case cases[] = {
        {R"(<layer name="a"><data encoding="csv">1,2</data></layer>)",
         "map.tmx: layer 'a': it has 2 tiles instead of 6"},
        {R"(<layer name="b"><data encoding="base64" compression="zlib">eJxjZGBg</data></layer>)",
         "map.tmx: layer 'b': it has"},
        {R"(<layer name="c"><data encoding="base64" compression="zstd">AAAA</data></layer>)",
         "map.tmx: layer 'c': it is packed with 'zstd'"},
        {R"(<tileset source="gone.tsx"/>)", "map.tmx: tileset '': there is no 'gone.tsx'"},
        {"<layer", "map.tmx: Error parsing"},
    };
    for (const Case& one : cases) {
        testing::internal::CaptureStderr();
        // A good layer stands before the fault, to show whether the rest survives it.
        const auto broken = map(
            std::string(R"(<layer name="sound"><data encoding="csv">1,1,1,1,1,1</data></layer>)") +
            one.inside);
        EXPECT_THAT(testing::internal::GetCapturedStderr(), testing::StartsWith(one.complaint));
        // Compared as a string, since two char pointers would compare addresses. Broken XML is the
        // one case where nothing can be read.
        const bool readable = std::string(one.inside) != "<layer";
        EXPECT_EQ(broken->find("sound") != nullptr, readable);
    }
    // Without its file a map still answers, like one without rows whose tiles are one unit big.
    EXPECT_EQ(make<TileMap>("gone.tmx")->tileAt({5, 5}), (TileCoord{5, -5}));
}

TEST_F(TileMapTest, ParticlesLiveTheirTimeAndTheirNodeGoesWithThem)
{
    write("sparks.json", R"({"rate": 10, "burst": 5, "duration": 1, "life": 0.5})");
    auto scene = make<Scene>("Start");
    loop_.scenes.replace(scene);
    // Makes the scene the running one before the particles are added, since the clock has not
    // moved yet.
    loop_.frame();
    auto& sparks = scene->add(make<Particles>("sparks.json"));
    sparks.removeWhenOver();
    EXPECT_EQ(sparks.count(), 5u);
    std::vector<std::size_t> counts;
    for (int i = 0; i < 5; ++i) {
        clock_.advance(0.4);
        loop_.frame();
        // The particles are destroyed with their node in the last round, so the reference may be
        // used only while the scene still has a child.
        counts.push_back(scene->children().empty() ? 0 : sparks.count());
    }
    // The steps are 0.4 long and particles made in one live through the next: 5 + 4 = 9, then 4 +
    // 4 = 8 without the burst, then 4 + 2 = 6 because the duration ends at 1, then the last 2,
    // then none.
    EXPECT_THAT(counts, testing::ElementsAre(9, 8, 6, 2, 0));
    EXPECT_TRUE(scene->children().empty());
    EXPECT_TRUE(make<Particles>("gone.json")->over());
}
