/*
 * Fills two nodes with what a battlefield looks like: `map` for what lies behind the figures and
 * `foreground` for what covers them. The arena gets its one picture and nothing else. Other maps
 * get their animations first, then their sprite sheets are loaded, and then the tiles are laid by
 * frame name; the sheets have to come before the tiles, which are looked up in them. ground() only
 * calculates and works without a display.
 */
#include "game/battle/Scenery.hpp"

#include "engine/Armature.hpp"
#include "engine/Loop.hpp"
#include "engine/Sprite.hpp"

#include <fmt/format.h>

#include <map>
#include <vector>

using namespace engine;

static constexpr int columns = 25;
static constexpr int rows = 10;
static constexpr int sheets = 3;
static constexpr int behind = -1;

// The arena is a single picture, a little larger than the screen.
static constexpr const char* arena = "2001";
// The picture reaches 21 beyond the screen at the left and right and 15 at the top and bottom,
// hence twice that in its size.
static constexpr Rect arenaGround{-21, -15, design.width + 42, design.height + 30};

static void lay(Node& where, const std::string& frame, Size map, int column, int row, int order)
{
    const Size cell{map.width / columns, map.height / rows};
    auto& sprite = where.add(make<Sprite>(loop().pictures.frame(frame)), order);
    sprite.setAnchor({});
    // Rows count from the top but y grows upwards. On a map 1000 high a cell is 100 high, so row 0
    // lies at y = 900 and row 9 at y = 0. The zero anchor makes this the tile's lower left corner.
    sprite.setPosition(static_cast<float>(column) * cell.width,
                       map.height - static_cast<float>(row + 1) * cell.height);
}

// --- What moves

namespace {

struct Moving
{
    const char* name; // of the armature, its file and its folder
    const char* movement;
    Vec2 at;
    float scale = 1;
    bool front = false; // of the figures
};

} // namespace

// By the id of the map. Maps that aren't listed have no such animations.
static const std::map<std::string, std::vector<Moving>> moving{
    {"1106", {{"pubu", "Animation1", {1410, 0}}}},
    {"1111",
     {{"huo", "huo", {530, 200}, 4, true},
      {"huo", "huo", {915, 1280}, 3},
      {"huo", "huo", {3055, 1270}, 3},
      {"huo", "huo", {3715, 1354}, 3},
      {"huo", "huo", {4120, 1200}, 3.5f},
      {"huo", "huo", {3070, 150}, 3, true}}},
    {"1112",
     {{"huo", "huo", {1355, 440}, 2},
      {"huo", "huo", {1327, 830}, 2, true},
      {"huo", "huo", {1747, 965}, 2, true},
      {"huo", "huo", {2380, 1236}, 2},
      {"huo", "huo", {2592, 1065}, 2}}},
    {"1119", {{"pubu2", "pubu", {2636, 694}}}}};

static void loadSceneAni(const std::string& id, Node& map, Node& foreground)
{
    const auto here = moving.find(id);
    if (here == moving.end()) return;
    for (const Moving& one : here->second) {
        loop().armatures.load(fmt::format("effect/{0}/{0}.ExportJson", one.name));
        // Order 1 puts them above the tiles of either node, which lie at -1 in the map and at 0 in
        // the foreground.
        auto& armature = (one.front ? foreground : map).add(make<Armature>(one.name), 1);
        armature.setPosition(one.at);
        armature.setScale(one.scale);
        armature.play(one.movement, true);
    }
}

// A sparkle that blinks beside the road, and a pillar.
static void loadRoadAni(Node& map)
{
    const auto stand = [&map](const char* picture, Vec2 at) -> Node& {
        auto& sprite = map.add(make<Sprite>(loop().pictures.file(picture)), 1);
        sprite.setPosition(at);
        return sprite;
    };
    stand("ui/stage/00003new.png", {2431, 717}).run(repeatForever(blink(1, 2)));
    stand("ui/stage/1119pillar.png", {2878, 744});
}

// --- The ground

Rect Scenery::ground(const std::string& id, Size map)
{
    return id == arena ? arenaGround : Rect{0, 0, map.width, map.height};
}

static void layArena(Node& map)
{
    auto& picture =
        map.add(make<Sprite>(loop().pictures.file("scene/quest/arena/pvp.png")), behind);
    picture.setAnchor({});
    picture.setPosition(arenaGround.x, arenaGround.y);
}

Scenery::Scenery(const std::string& id, Node& map, Node& foreground)
{
    if (!loop().display) return; // nobody looks
    if (id == arena) {
        layArena(map);
        return;
    }
    loadSceneAni(id, map, foreground);
    if (id == "1119") loadRoadAni(map);
    const std::string folder = "scene/quest/map" + id + "/";
    // A map may have fewer sheets than this; those whose file doesn't exist are skipped.
    for (int i = 1; i <= sheets; ++i)
        if (const auto sheet = fmt::format("{}bg/{}_{}.plist", folder, id, i);
            loop().files.exists(sheet))
            loop().pictures.loadSheet(sheet);
    if (const std::string sheet = folder + "fg/" + id + "fg.plist"; loop().files.exists(sheet))
        loop().pictures.loadSheet(sheet);
    for (int i = 0; i < columns * rows; ++i) {
        const auto name = [&](const char* kind, const char* ending) {
            // Tiles are numbered from 1 and padded to two digits at least: on map 1106 the first
            // is 1106bg_01.jpg and the hundredth 1106bg_100.jpg.
            return fmt::format("{}{}_{:02}.{}", id, kind, i + 1, ending);
        };
        // Tiles run row by row from the top left: i = 26 is tile 27, in column 1 of row 1.
        lay(map, name("bg", "jpg"), map.size(), i % columns, i / columns, behind);
        // Not every tile has something in front of the figures, so a missing frame is normal here,
        // unlike for the ground.
        if (const std::string front = name("fg", "png"); loop().pictures.hasFrame(front))
            lay(foreground, front, map.size(), i % columns, i / columns, 0);
    }
}
