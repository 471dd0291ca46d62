#include "game/battle/Scenery.hpp"

#include "engine/Loop.hpp"
#include "engine/Sprite.hpp"

#include <fmt/format.h>

using namespace engine;

static constexpr int columns = 25;
static constexpr int rows = 10;
static constexpr int sheets = 3;
static constexpr int behind = -1;

static void lay(Node& where, const std::string& frame, Size map, int column, int row, int order)
{
    const Size cell{map.width / columns, map.height / rows};
    auto& sprite = where.add(make<Sprite>(loop().pictures.frame(frame)), order);
    sprite.setAnchor({});
    sprite.setPosition(static_cast<float>(column) * cell.width,
                       map.height - static_cast<float>(row + 1) * cell.height);
}

Scenery::Scenery(const std::string& id, Node& map, Node& foreground)
{
    if (!loop().display) return; // nobody looks
    const std::string folder = "scene/quest/map" + id + "/";
    for (int i = 1; i <= sheets; ++i)
        if (const auto sheet = fmt::format("{}bg/{}_{}.plist", folder, id, i);
            loop().files.exists(sheet))
            loop().pictures.loadSheet(sheet);
    if (const std::string sheet = folder + "fg/" + id + "fg.plist"; loop().files.exists(sheet))
        loop().pictures.loadSheet(sheet);
    for (int i = 0; i < columns * rows; ++i) {
        const auto name = [&](const char* kind, const char* ending) {
            return fmt::format("{}{}_{:02}.{}", id, kind, i + 1, ending);
        };
        lay(map, name("bg", "jpg"), map.size(), i % columns, i / columns, behind);
        if (const std::string front = name("fg", "png"); loop().pictures.hasFrame(front))
            lay(foreground, front, map.size(), i % columns, i / columns, 0);
    }
}
