#include "City.hpp"

#include "Ground.hpp"

void addCity(Workshop& workshop, const json& city)
{
    const std::string folder = "scene/main/china/";
    const json picture = city.at("picture");
    workshop.add(folder + "chinaScene.plist", {picture, workshop.artist().styles()},
                 [&workshop, picture, folder] {
                     Cells{4, 4, {folder + "chinaScene"}, "china_town_{:02}.png"}.save(
                         workshop.artist().paint(picture, 0), workshop.target());
                 });

    TileMap map(47, 26, 48);
    for (const json& area : city.at("blocked")) map.block(area[0], area[1], area[2], area[3]);
    workshop.addText(folder + "tilemap_china_town.tmx", map.text("../../"));
}
